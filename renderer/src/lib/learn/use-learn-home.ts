import { type LearnHomeData, loadLearnHome } from "./learn-home.ts";
import { useStoredFirst } from "./use-stored-first.ts";

/** `minutes` is the time for today's session. */
export const useLearnHome = (minutes = 20) =>
  useStoredFirst<LearnHomeData>(String(minutes), (show) => loadLearnHome(minutes, show));
