import type { BoardItem, ExplainerBeat } from "#common/api/tutor.ts";

export interface Explainer {
  id: string;
  subject: string;
  title: string;
  beats: ExplainerBeat[];
}

/** Returns the board's content: everything since it was last cleared, with this beat's part marked as new. */
export function boardAt(beats: ExplainerBeat[], at: number) {
  const wiped = beats.findLastIndex(({ clearCanvas }, place) => place <= at && clearCanvas);
  return beats
    .slice(Math.max(0, wiped), at + 1)
    .flatMap(({ canvas }, place, shown) =>
      canvas.map((item): BoardItem & { isNew: boolean } => ({ ...item, isNew: place === shown.length - 1 })),
    );
}

export const wordsOf = (say: string) => say.split(/\s+/).filter(Boolean);

/** Returns the index of the word at a character position. */
export const wordAtChar = (text: string, at: number) =>
  Math.max(
    0,
    [...text.matchAll(/\S+/g)].findLastIndex(({ index }) => index <= at),
  );

export const waitsForStudent = ({ advance, check }: ExplainerBeat) =>
  advance === "tap" || check !== undefined;
