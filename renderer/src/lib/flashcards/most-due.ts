import { subKey } from "#common/slugs.ts";
import { requireBridge } from "../bridge.ts";

/** The subject with the most flashcards to review now, the first of several; null when there are none. */
export async function mostDueCards(subjects: string[]) {
  const counts = await Promise.all(
    subjects.map(async (subject) => ({ subject, count: await dueCardsOf(subject) })),
  );
  const [most] = counts.filter(({ count }) => count > 0).sort((one, other) => other.count - one.count);
  return most ?? null;
}

async function dueCardsOf(subject: string) {
  try {
    return await requireBridge().query.countDueFlashcards(subKey(subject));
  } catch {
    return 0;
  }
}
