import type { KwlBoard } from "~/lib/lessons/legacy-records.ts";

export type KwlColumn = keyof KwlBoard;

const EMPTY: KwlBoard = { know: [], dontKnow: [], mastered: [] };

/** Adds the subject's topics to the stored board; new ones start as known. Topics that left the syllabus stay. */
export function boardOf(topics: string[], { know, dontKnow, mastered }: KwlBoard = EMPTY): KwlBoard {
  const sorted = new Set([...know, ...dontKnow, ...mastered]);
  return { know: [...know, ...topics.filter((topic) => !sorted.has(topic))], dontKnow, mastered };
}

/** Moves the topic to the end of the column, also if it is already there. */
export function moveTopic(board: KwlBoard, topic: string, to: KwlColumn): KwlBoard {
  const without = (topics: string[]) => topics.filter((other) => other !== topic);
  const rest = {
    know: without(board.know),
    dontKnow: without(board.dontKnow),
    mastered: without(board.mastered),
  };
  return { ...rest, [to]: [...rest[to], topic] };
}

export const resetBoard = ({ know, dontKnow, mastered }: KwlBoard): KwlBoard => ({
  know: [...know, ...dontKnow, ...mastered],
  dontKnow: [],
  mastered: [],
});
