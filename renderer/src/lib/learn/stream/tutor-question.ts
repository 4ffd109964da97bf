import type { StreamCardDoc } from "#common/learn/documents.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { subjectName } from "~/lib/subjects/subject-names.ts";
import { plain } from "../inline-markup.ts";
import { blocksText } from "../lesson-search.ts";

const MAX_CHARACTERS = 600;

/** Returns the address of the AI tutor, with a question about the card filled in. */
export function tutorPathFor({ subject, hook, blocks }: StreamCardDoc) {
  const text = plain(blocksText(blocks))
    .slice(0, MAX_CHARACTERS)
    // Remove half of a surrogate pair at the end, which can't be encoded in an address.
    .replace(/[\ud800-\udbff]$/, "");
  const seed = `Explain this more simply, with one more example: "${plain(hook)}" ${text}`;
  return pathTo("ai-tutor", { subject: subjectName(subject), seed });
}
