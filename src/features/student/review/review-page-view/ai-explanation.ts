import { studyHelp } from "#common/api/study-help.ts";
import type { ResultQuestion } from "~/lib/practice/results.ts";
import { isAnswered, letterOf } from "~/lib/practice/stored-question.ts";
import { el, icon } from "../../../../core/element.ts";
import { replyText } from "../../../../core/rich-text.ts";
import { aiPost, plainText, showReply } from "./ai-reply.ts";

/**
 * One element per question, so that each is explained only once and a late response appears at the right question.
 * After a failure, the question gets a new one as soon as it is shown again.
 */
const places = new Map<string, HTMLElement>();

export function aiExplanation(asked: ResultQuestion) {
  const { subName, q } = asked;
  const key = q.id || `${subName}|${plainText(q.text).slice(0, 40)}`;
  const known = places.get(key);
  if (known) return known;
  const reply = el("div");
  const button = el(
    "button",
    { className: "action", onclick: ask },
    icon("sparkles"),
    "Ask AI to explain this",
  );
  const place = el("section", { className: "ai", ariaLabel: "AI Explanation" }, button, reply);
  return place;

  async function ask() {
    places.set(key, place);
    button.disabled = true;
    const replying = showReply(reply, WORDS, () => explanationOf(asked), ask);
    reply.scrollIntoView({ block: "nearest" });
    button.hidden = await replying;
    button.disabled = false;
    if (button.hidden) return;
    places.delete(key);
    reply.scrollIntoView({ block: "nearest" });
  }
}

const WORDS = { thinking: "Thinking…", failed: "Couldn't reach AI tutor", again: "Retry" };

async function explanationOf({ subName, q }: ResultQuestion) {
  const { explanation } = await aiPost(studyHelp.explain, {
    questionText: plainText(q.text),
    options: Object.fromEntries(q.options.slice(0, 5).map((text, at) => [letterOf(at), plainText(text)])),
    correctAnswer: q.correctAnswer || "a",
    userAnswer: isAnswered(q) ? letterOf(Number(q.answer)) : "",
    subject: subName,
  });
  return [
    el("h3", { className: "lead" }, "AI Explanation"),
    replyText(explanation || "No explanation available."),
  ];
}
