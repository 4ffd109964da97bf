import { bridge } from "../bridge.ts";
import { learningLive } from "../flags.ts";

/** Data that the palette searches in addition to the pages. */
export interface PaletteIndex {
  topics: { id: string; subject: string; topic: string; keywords: string[] }[];
  notes: { id: string; subject: string; title: string }[];
  /** Number of due flashcards. */
  due: number;
}

export const EMPTY_INDEX: PaletteIndex = { topics: [], notes: [], due: 0 };

/** Never rejects: data that can't be read is left out. */
export async function loadPaletteIndex(subjects: string[]): Promise<PaletteIndex> {
  const query = bridge()?.query;
  if (!query) return EMPTY_INDEX;
  const isLive = learningLive();
  const parts = subjects.map(async (subject) => {
    const [syllabus, notes, due] = await Promise.all([
      query.getSyllabus(subject).catch(() => []),
      isLive ? query.listLibraryItems(subject, "note").catch(() => []) : [],
      isLive ? query.countDueFlashcards(subject).catch(() => 0) : 0,
    ]);
    return {
      topics: syllabus.map(({ id, topic, keywords }) => ({ id, subject, topic, keywords })),
      notes: notes.map(({ id, title }) => ({ id, subject, title })),
      due,
    };
  });
  const read = await Promise.all(parts);
  return {
    topics: read.flatMap(({ topics }) => topics),
    notes: read.flatMap(({ notes }) => notes),
    due: read.reduce((sum, { due }) => sum + due, 0),
  };
}
