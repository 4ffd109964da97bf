import { requireBridge } from "../bridge.ts";

const SECONDS_PER_CARD = 9;

/** An estimate of how long a review takes. */
export const reviewMinutes = (cards: number) => Math.max(3, Math.ceil((cards * SECONDS_PER_CARD) / 60));

/** The subjects with flashcards to review, most cards first. Throws if a subject can't be counted. */
export const dueBySubject = (subjects: string[]) =>
  mostFirst(subjects, requireBridge().query.countDueFlashcards);

/** The subject with the most cards to review now, the first of several; null if none of them can be counted. */
export async function mostDueCards(subjects: string[]) {
  const { countDueFlashcards } = requireBridge().query;
  const [most] = await mostFirst(subjects, (subject) => countDueFlashcards(subject).catch(() => 0));
  return most ? { subject: most.subject, count: most.due } : null;
}

async function mostFirst(subjects: string[], count: (subject: string) => Promise<number>) {
  const counts = await Promise.all(subjects.map(async (subject) => ({ subject, due: await count(subject) })));
  return counts.filter(({ due }) => due > 0).sort((one, other) => other.due - one.due);
}
