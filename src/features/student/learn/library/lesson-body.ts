import { isRecord } from "#common/is-record.ts";
import { parseUrl } from "#common/parse-url.ts";
import { toEmbedUrl } from "~/lib/library/embed-url.ts";
import type { LegacyLibraryRow } from "../../../../core/db/rows.ts";
import { el } from "../../../../core/element.ts";
import { noteText } from "../../../../core/rich-text.ts";
import { quizForm } from "./quiz-form.ts";

/** Shows a library item: a note, a video or a quiz. */
export function lessonBody({ type, title, videoUrl, content, quiz }: LegacyLibraryRow) {
  if (type === "quiz" && Array.isArray(quiz)) return quizForm(quiz.filter(isRecord));
  const address = toEmbedUrl(videoUrl ?? "");
  return [type === "video" && isSafe(address) && videoFrame(address, title), noteText(content ?? "")];
}

/** Other protocols, such as "javascript:", could run scripts in the page. */
const isSafe = (address: string) => parseUrl(address)?.protocol === "https:";

const videoFrame = (src: string, title: string) =>
  el("iframe", {
    src,
    title,
    allow: "encrypted-media; picture-in-picture; fullscreen",
    referrerPolicy: "strict-origin-when-cross-origin",
  });
