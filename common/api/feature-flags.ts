import * as z from "zod/mini";
import { get, maybe } from "./endpoint.ts";

export const featureFlags = {
  all: get("/content/feature-flags", {
    quiet: true,
    answer: z.object({ flags: maybe(z.record(z.string(), z.unknown()), {}) }),
  }),
};
