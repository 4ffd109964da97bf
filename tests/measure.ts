/* Helpers for the benchmarks in scripts/bench. */

export async function timed(run: () => unknown) {
  const startedAt = performance.now();
  await run();
  return performance.now() - startedAt;
}

export function median(values: number[]) {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}

const WORDS =
  "the membrane of a living cell lets water pass by osmosis while larger molecules stay outside".split(" ");

/** A question of realistic length, with different values in all indexed columns. */
export function questionOf(at: number) {
  const words = (count: number) =>
    Array.from({ length: count }, (_, word) => WORDS[(at + word * 7) % WORDS.length]).join(" ");
  return {
    id: crypto.randomUUID(),
    year: String(2000 + (at % 25)),
    examType: ["jamb", "waec", "neco"][at % 3],
    questionText: words(25),
    options: { a: words(4), b: words(5), c: words(3), d: words(4) },
    correctAnswer: "a",
    explanation: words(70),
    skillId: `skill-${at % 80}`,
    topic: `Topic ${at % 80}`,
    questionNumber: at % 60,
    collectionId: `paper-${at % 75}`,
    collectionPosition: at % 60,
  };
}
