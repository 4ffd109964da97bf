import type { BoardItem, ExplainerBeat } from "#common/api/tutor.ts";

export interface Explainer {
  id: string;
  subject: string;
  title: string;
  beats: ExplainerBeat[];
}

/** What stands on the board: everything since it was last wiped. What this beat brought is new. */
export function boardAt(beats: ExplainerBeat[], at: number) {
  const wiped = beats.findLastIndex(({ clearCanvas }, place) => place <= at && clearCanvas);
  return beats
    .slice(Math.max(0, wiped), at + 1)
    .flatMap(({ canvas }, place, shown) =>
      canvas.map((item): BoardItem & { isNew: boolean } => ({ ...item, isNew: place === shown.length - 1 })),
    );
}

export const wordsOf = (say: string) => say.split(/\s+/).filter(Boolean);

/** Which of the words a character of the text belongs to. */
export const wordAtChar = (text: string, at: number) =>
  Math.max(
    0,
    [...text.matchAll(/\S+/g)].findLastIndex(({ index }) => index <= at),
  );

export const waitsForStudent = ({ advance, check }: ExplainerBeat) =>
  advance === "tap" || check !== undefined;
