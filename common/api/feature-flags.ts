import * as z from "zod/mini";
import { get, maybe } from "./endpoint.ts";

export const featureFlags = {
  all: get("/content/feature-flags", {
    quiet: true,
    // The server can set flags for individual computers.
    query: z.object({ deviceId: z.optional(z.string()) }),
    response: z.object({ flags: maybe(z.record(z.string(), z.unknown()), {}) }),
  }),
};
