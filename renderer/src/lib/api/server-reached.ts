import { featureFlags } from "#common/api/feature-flags.ts";
import { isServersOwn } from "../storage/outbox.ts";
import { call } from "./call.ts";

/** Asks for something short. An error of the server is an answer, too. */
export const isServerReached = (signal?: AbortSignal) =>
  call(featureFlags.all, { signal }).then(() => true, isServersOwn);
