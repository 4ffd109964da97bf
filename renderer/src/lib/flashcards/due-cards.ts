import { requireBridge } from "../bridge.ts";

/** The subjects with flashcards to review, most cards first. A subject that can't be counted is left out. */
export async function dueBySubject(subjects: string[]) {
  const { countDueFlashcards } = requireBridge().query;
  const counts = await Promise.all(
    subjects.map(async (subject) => ({ subject, due: await countDueFlashcards(subject).catch(() => 0) })),
  );
  return counts.filter(({ due }) => due > 0).sort((one, other) => other.due - one.due);
}

/** The subject with the most cards to review now, the first of several; null if there are none. */
export async function mostDueCards(subjects: string[]) {
  const [most] = await dueBySubject(subjects);
  return most ? { subject: most.subject, count: most.due } : null;
}
