import type { LessonDoc } from "#common/learn/documents.ts";
import type { LessonAnswer, LessonQuestion } from "#common/learn/questions.ts";

/** A short lesson for tests. "yes" is the right answer to all of its questions. */
export const smallLesson: LessonDoc = {
  id: "lesson",
  version: 1,
  subject: "physics",
  unit: "unit",
  title: "Floating",
  steps: [
    { id: "goal", kind: "why", title: "Goal", blocks: [{ b: "text", md: "Ships float." }] },
    { id: "guess", kind: "predict", title: "A guess", blocks: [{ b: "question", q: "guess" }] },
    { id: "turn", kind: "yourturn", title: "Your turn", blocks: [{ b: "question", q: "turn" }] },
    { id: "check", kind: "check", title: "Check", blocks: [], groups: ["a", "b"] },
    {
      id: "wrap",
      kind: "wrapup",
      title: "In your own words",
      blocks: [],
      recall: { prompt: "Why do ships float?", model: ["They push water aside."] },
    },
  ],
  questions: [
    ask("guess"),
    ask("turn", { hints: ["one", "two"] }),
    ...["a1", "a2", "a3"].map((id) => ask(id, { group: "a", skill: "push", teaches: "goal" })),
    ask("b1", {
      group: "b",
      skill: "weigh",
      teaches: "turn",
      traps: [{ value: "no", why: "Water is heavy." }],
    }),
  ],
  skills: [
    { id: "push", title: "Pushing water aside" },
    { id: "weigh", title: "Weighing water" },
  ],
  cards: [],
  keyPoints: ["Water pushes back."],
};

export const YES: LessonAnswer = { mode: "text", raw: "yes" };
export const NO: LessonAnswer = { mode: "text", raw: "no" };

function ask(id: string, more: Partial<LessonQuestion> = {}) {
  const question = { id, stem: `Question ${id}`, skill: "push", mode: "text", accept: ["yes"] };
  return { ...question, ...more } as LessonQuestion;
}
