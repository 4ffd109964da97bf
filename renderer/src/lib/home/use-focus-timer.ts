import { hookOf } from "../use-plain-store.ts";
import { focusTimer } from "./focus-timer.ts";

export const usePomodoroStore = hookOf(focusTimer);
