import type { PagePath } from "../navigation/pages.ts";
import { useTyped } from "./use-typed.ts";

/** The page with a reply or post that waits until the student has joined Circle; null if there is none. */
export const useWaiting = (kind: "reply" | "post") =>
  useTyped<PagePath | null>(`the ${kind} that waits`, null);
