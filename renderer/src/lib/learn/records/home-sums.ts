import { stored } from "~/lib/storage/stored.ts";
import type { LearnHomeSums } from "../learn-home.ts";

let changes = 0;

/** After each change of a lesson, an answer or a place in a lesson. */
export function forgetHomeSums() {
  changes += 1;
  if (stored.learnHomeSums.read()) stored.learnHomeSums.remove();
}

/** Ask for it before reading: sums of what has changed meanwhile are not kept. */
export function homeSumsKeeper() {
  const before = changes;
  return (sums: LearnHomeSums) => before === changes && stored.learnHomeSums.keep(sums);
}
