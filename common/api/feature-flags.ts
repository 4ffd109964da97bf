import * as z from "zod/mini";
import { get, maybe } from "./endpoint.ts";

export const featureFlags = {
  all: get("/content/feature-flags", {
    quiet: true,
    // With it the server can give a computer flags of its own.
    query: z.object({ deviceId: z.optional(z.string()) }),
    answer: z.object({ flags: maybe(z.record(z.string(), z.unknown()), {}) }),
  }),
};
