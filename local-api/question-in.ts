import { distressIn } from "./distress.ts";
import { stemsOf } from "./texts-about.ts";

/** Returns what a student asks beside what she says of herself, or "" if she does only one of them. */
export function questionIn(message: string) {
  const clauses = message.split(CLAUSES);
  const told = clauses.filter((clause) => OF_HERSELF.test(clause) || distressIn(clause));
  const others = clauses.filter((clause) => !told.includes(clause) && !FOR_NO_LESSON.test(clause));
  const start = others.findIndex((clause) => IS_QUESTION.test(clause));
  if (told.length === 0 || start < 0) return "";
  const question = others.slice(start).join("");
  if (stemsOf(question).size > 0) return question;
  // "I'm tired of vectors, explain them"
  const [, topic = ""] = /\b(?:about|at|in|of|with)\b(.*)/is.exec(told.join("")) ?? [];
  return FOR_NO_LESSON.test(topic) ? "" : topic;
}

const anyOf = (words: string) => `\\b(?:${words.replaceAll(", ", "|")})\\b`;

const ASKS = anyOf(
  "calculate, define, describe, difference, explain, find, how, list, meaning, solve, state, teach, to know, what, when, where, wetin, which, who, why",
);
const CLAUSES = new RegExp(`(?<=[.,:;!?\\n])|(?=${ASKS})`, "i");
const IS_QUESTION = new RegExp(`^${ASKS}|\\?$`, "i");
const OF_HERSELF = /^\s*(?:am|i|im|my|we)\b/i;
/** "How do I tell my mother?" */
const FOR_NO_LESSON = new RegExp(
  anyOf(
    "cope, everybody, everyone, failing, fine, friends, my, nobody, pass, pay, read, should i, sleep, tell",
  ),
  "i",
);
