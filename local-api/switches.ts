import { setTimeout as wait } from "node:timers/promises";
import { Hono, type MiddlewareHandler } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import { z } from "zod";
import type { Backend } from "./backend.ts";
import { queryOf } from "./checked.ts";

/*
 * For trying out what a student rarely meets. Open the address in a browser, or call it in a test:
 *
 *   /api/switches?next=503                                    the next answer's status
 *   /api/switches?next=401&code=SESSION_REVOKED&path=/profile&times=2
 *   /api/switches?delay=3000                                  each answer waits so many milliseconds
 *   /api/switches?flags=older-screens                         or all-on, all-off
 *   /api/switches?sms=off                                     phone numbers sign in without a code
 *   /api/switches?tokens=expired                              every access token has to be renewed
 *
 * They hold until the server ends; the address answers what is set.
 */
export interface Switches {
  delay: number;
  flags: "all-on" | "older-screens" | "all-off";
  sms: "on" | "off";
  /** How the next `times` calls below `path` are refused. */
  refusing: { status: number; code?: string; error?: string; path: string; times: number } | null;
}

export const switchesAtRest = (): Switches => ({ delay: 0, flags: "all-on", sms: "on", refusing: null });

const wanted = z.object({
  next: z.coerce.number().int().min(400).max(599).optional(),
  code: z.string().optional(),
  error: z.string().optional(),
  path: z.string().default("/"),
  times: z.coerce.number().int().min(1).default(1),
  delay: z.coerce.number().int().min(0).max(120_000).optional(),
  flags: z.enum(["all-on", "older-screens", "all-off"]).optional(),
  sms: z.enum(["on", "off"]).optional(),
  tokens: z.literal("expired").optional(),
});

export const switchboard = ({ switches, sessions }: Backend) =>
  new Hono().get("/switches", (context) => {
    const { next: status, code, error, path, times, tokens, ...settings } = queryOf(context, wanted);
    Object.assign(switches, settings);
    if (status) switches.refusing = { status, code, error, path, times };
    if (tokens) sessions.expireTokens();
    return context.json(switches);
  });

export const obey =
  (switches: Switches): MiddlewareHandler =>
  async (context, next) => {
    await wait(switches.delay);
    const { refusing } = switches;
    if (!refusing || !context.req.path.startsWith(`/api${refusing.path}`)) return next();
    refusing.times -= 1;
    if (refusing.times === 0) switches.refusing = null;
    const { status, code, error } = refusing;
    return context.json({ code, error }, status as ContentfulStatusCode);
  };
