import type { StreamCardDoc } from "#common/learn/documents.ts";

/** For tests: a card of one sentence, whose skill is named after it. */
export const smallStreamCard = (id: string, more: Partial<StreamCardDoc> = {}): StreamCardDoc => ({
  id,
  version: 1,
  subject: "physics",
  archetype: "recall",
  level: 1,
  concept: "forces",
  examinable: true,
  skills: [id],
  hook: `About ${id}`,
  blocks: [{ b: "text", md: `All there is to know about ${id}.` }],
  questions: [],
  explore: [],
  save: { front: `${id}?`, back: `${id}!` },
  ...more,
});
