import type { StreamCardDoc } from "#common/learn/documents.ts";

/** Creates a stream card for tests, with one sentence and a skill named after its id. */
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
