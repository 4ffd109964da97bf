import type { StreamCardDoc } from "#common/learn/documents.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { subjectName } from "~/lib/subjects/subject-names.ts";
import { plain } from "../inline-markup.ts";
import { blocksText } from "../lesson-search.ts";

const MOST_CHARACTERS = 600;

/** The AI tutor with a question about the card, ready to be sent. */
export function tutorPathFor({ subject, hook, blocks }: StreamCardDoc) {
  const text = plain(blocksText(blocks))
    .slice(0, MOST_CHARACTERS)
    // Half of a character that takes two places can't stand in an address.
    .replace(/[\ud800-\udbff]$/, "");
  const seed = `Explain this more simply, with one more example: "${plain(hook)}" ${text}`;
  return pathTo("ai-tutor", { subject: subjectName(subject), seed });
}
