import { type LearnHomeData, loadLearnHome } from "./learn-home.ts";
import { useStoredFirst } from "./use-stored-first.ts";

/** `minutes` is how long today's session may be. */
export const useLearnHome = (minutes = 20) =>
  useStoredFirst<LearnHomeData>(String(minutes), (show) => loadLearnHome(minutes, show));
