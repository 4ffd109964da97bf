import { requireBridge } from "../bridge.ts";

/** The subjects with cards to review, most cards first. */
export async function dueBySubject(subjects: string[]) {
  const { countDueFlashcards } = requireBridge().query;
  const counts = await Promise.all(
    subjects.map(async (subject) => ({ subject, due: await countDueFlashcards(subject) })),
  );
  return counts.filter(({ due }) => due > 0).sort((one, other) => other.due - one.due);
}
