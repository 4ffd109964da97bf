import { loadFlags } from "../flags.ts";
import { isServersOwn } from "../storage/outbox.ts";

/** Asks for something short. An error of the server is an answer, too. */
export const isServerReached = (signal?: AbortSignal) =>
  loadFlags(undefined, signal).then(() => true, isServersOwn);
