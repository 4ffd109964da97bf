import { setTimeout as wait } from "node:timers/promises";
import { Hono, type MiddlewareHandler } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import * as z from "zod";
import { FLAGS } from "#common/feature-flags.ts";
import { queryOf } from "./checked.ts";
import type { Editions, EnvelopeVersion } from "./editions.ts";
import type { Sessions } from "./sessions.ts";

/*
 * Simulates situations that are rare in real life. Open an address in a browser, or call it in a test:
 *
 *   /api/switches?next=503                                    the next request fails with this status
 *   /api/switches?next=401&code=SESSION_REVOKED&path=/profile&times=2
 *   /api/switches?next=404&path=/community&times=50           Circle isn't available
 *   /api/switches?delay=3000                                  all responses are delayed by 3000 ms
 *   /api/switches?flags=older-screens                         feature flags; also all-on and all-off
 *   /api/switches?off=circle_enabled,session_v2_enabled       turns these flags off; "off=" resets this
 *   /api/switches?sms=off                                     students sign in by phone without a code
 *   /api/switches?phone=required                              students without a phone number must add one
 *   /api/switches?tokens=expired                              all access tokens expire now
 *   /api/switches?publish=biology&questions=100               publishes a new version with 100 questions
 *   /api/switches?cut=20000                                   the next package download breaks off after 20,000 bytes
 *   /api/switches?checksum=wrong                              package links contain a wrong checksum
 *   /api/switches?envelope=2                                  packages use version 2 of the file format
 *   /api/switches?syncPage=50                                 the content sync returns 50 items a page
 *   /api/switches?joined=no                                   the student hasn't joined Circle yet
 *   /api/switches?age=15                                      the student's age in Circle; also unknown
 *
 * The settings last until the server stops. Each response lists all of them.
 */
export interface Switches {
  delay: number;
  flags: "all-on" | "older-screens" | "all-off";
  off: string[];
  sms: "on" | "off";
  phone: "soft" | "required";
  cut: number;
  checksum: "right" | "wrong";
  envelope?: EnvelopeVersion;
  syncPage: number;
  joined: "yes" | "no";
  /** Null uses the age that the student gave on joining. */
  age: number | "unknown" | null;
  /** The error response for the next `times` requests below `path`. */
  refusing: { status: number; code?: string; error?: string; path: string; times: number } | null;
}

export const defaultSwitches = (): Switches => ({
  delay: 0,
  flags: "all-on",
  off: [],
  sms: "on",
  phone: "soft",
  cut: 0,
  checksum: "right",
  syncPage: 500,
  joined: "yes",
  age: null,
  refusing: null,
});

const wanted = z.object({
  next: z.coerce.number().int().min(400).max(599).optional(),
  code: z.string().optional(),
  error: z.string().optional(),
  path: z.string().default("/"),
  times: z.coerce.number().int().min(1).default(1),
  delay: z.coerce.number().int().min(0).max(120_000).optional(),
  flags: z.enum(["all-on", "older-screens", "all-off"]).optional(),
  off: z
    .string()
    .transform((names) => names.split(",").filter(Boolean))
    .pipe(z.array(z.enum(FLAGS)))
    .optional(),
  sms: z.enum(["on", "off"]).optional(),
  phone: z.enum(["soft", "required"]).optional(),
  tokens: z.literal("expired").optional(),
  publish: z.string().optional(),
  questions: z.coerce.number().int().min(0).optional(),
  cut: z.coerce.number().int().min(0).optional(),
  checksum: z.enum(["right", "wrong"]).optional(),
  envelope: z.coerce
    .number()
    .pipe(z.literal([1, 2, 3]))
    .optional(),
  syncPage: z.coerce.number().int().min(1).max(500).optional(),
  joined: z.enum(["yes", "no"]).optional(),
  age: z.union([z.literal("unknown"), z.coerce.number().int().min(1)]).optional(),
});

interface SwitchDependencies {
  editions: Editions;
  switches: Switches;
  sessions: Sessions;
}

export const switchboard = ({ editions, switches, sessions }: SwitchDependencies) =>
  new Hono().get("/switches", (context) => {
    const {
      next: status,
      code,
      error,
      path,
      times,
      tokens,
      publish,
      questions,
      ...settings
    } = queryOf(context, wanted);
    Object.assign(switches, settings);
    if (status) switches.refusing = { status, code, error, path, times };
    if (tokens) sessions.expireTokens();
    if (publish) editions.publish(publish, questions);
    return context.json(switches);
  });

export const applySwitches =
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
