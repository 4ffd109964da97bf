import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";

const report = z.object({
  platform: z.literal("desktop"),
  surface: z.string(),
  message: z.string(),
  stack: z.string().optional(),
  fatal: z.boolean(),
  appVersion: z.string().optional(),
  osVersion: z.string().optional(),
});

/** Errors of the application, shown in the terminal of whoever is developing it. */
export const errors = (_: Backend) =>
  new Hono().post("/errors", async (context) => {
    const { reports } = await bodyOf(context, z.object({ reports: z.array(report).min(1).max(10) }));
    for (const { surface, message, stack } of reports) console.error(`[${surface}] ${stack ?? message}`);
    return context.json({});
  });
