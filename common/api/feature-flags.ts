import * as z from "zod/mini";
import { get } from "./endpoint.ts";

export const featureFlags = {
  all: get("/content/feature-flags", {
    quiet: true,
    answer: z.object({ flags: z.catch(z.record(z.string(), z.unknown()), {}) }),
  }),
};
