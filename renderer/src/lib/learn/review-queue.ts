import { DAY_MS } from "#common/calendar-days.ts";
import type { LessonCard, LessonDoc } from "#common/learn/documents.ts";
import type { LessonQuestion } from "#common/learn/questions.ts";
import { dueAt } from "../readiness/learner-model.ts";
import type { Learner } from "./learner.ts";

export type ReviewItem = {
  lessonId: string;
  lessonTitle: string;
  /** The subject's slug. */
  subject: string;
  overdueDays: number;
} & ({ type: "card"; card: LessonCard } | { type: "question"; question: LessonQuestion });

/** A question stands for its skill, which has no day of its own among the cards. */
const QUESTION_OVERDUE_DAYS = 0.5;

/** What is about to be forgotten of the lessons that were started, longest overdue first, lessons mixed. */
export function reviewQueue(docs: LessonDoc[], learner: Learner, started: Set<string>, now: number) {
  const due = docs
    .filter(({ id }) => started.has(id))
    .flatMap((doc) => [...dueCards(doc, learner, now), ...dueQuestions(doc, learner, now)]);
  return mixed(due.sort((one, other) => other.overdueDays - one.overdueDays));
}

/** When each of these falls due, over all started lessons; a card that was never rated always is. */
export const dueTimes = (docs: LessonDoc[], learner: Learner, started: Set<string>) =>
  docs
    .filter(({ id }) => started.has(id))
    .flatMap(({ cards, skills, questions }) => {
      const asked = new Set(questions.map(({ skill }) => skill));
      const states = skills.flatMap(({ id }) => (asked.has(id) && learner.skills.get(id)) || []);
      return [...cards.map(({ id }) => learner.cards.get(id)?.due ?? 0), ...states.map(dueAt)];
    });

function dueCards({ id, title, subject, cards }: LessonDoc, learner: Learner, now: number): ReviewItem[] {
  return cards.flatMap((card) => {
    const due = learner.cards.get(card.id)?.due ?? now;
    const overdueDays = (now - due) / DAY_MS;
    return due > now ? [] : { type: "card", lessonId: id, lessonTitle: title, subject, card, overdueDays };
  });
}

function dueQuestions(
  { id, title, subject, skills, questions }: LessonDoc,
  learner: Learner,
  now: number,
): ReviewItem[] {
  const isDue = (skill: string) => {
    const state = learner.skills.get(skill);
    return state !== undefined && dueAt(state) <= now;
  };
  return skills.flatMap((skill) => {
    if (!isDue(skill.id)) return [];
    const question = longestAgo(
      questions.filter((asked) => asked.skill === skill.id),
      learner,
    );
    if (!question) return [];
    return {
      type: "question",
      lessonId: id,
      lessonTitle: title,
      subject,
      question,
      overdueDays: QUESTION_OVERDUE_DAYS,
    };
  });
}

function longestAgo(questions: LessonQuestion[], { answeredAt }: Learner) {
  const last = ({ id }: LessonQuestion) => answeredAt.get(id) ?? 0;
  return questions.toSorted((one, other) => last(one) - last(other) || (one.id < other.id ? -1 : 1))[0];
}

/** Each item is followed by the first one of another lesson, as long as there is one. */
function mixed(items: ReviewItem[]) {
  const left = [...items];
  const queue: ReviewItem[] = [];
  while (left.length > 0) {
    const lesson = queue.at(-1)?.lessonId;
    const other = left.findIndex(({ lessonId }) => lessonId !== lesson);
    queue.push(...left.splice(Math.max(0, other), 1));
  }
  return queue;
}
