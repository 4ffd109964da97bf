import { setTimeout as wait } from "node:timers/promises";
import { Hono, type MiddlewareHandler } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import * as z from "zod";
import { FLAGS } from "#common/feature-flags.ts";
import { queryOf } from "./checked.ts";
import type { Editions, EnvelopeVersion } from "./editions.ts";
import type { Sessions } from "./sessions.ts";

/*
 * For trying out what a student rarely meets. Open the address in a browser, or call it in a test:
 *
 *   /api/switches?next=503                                    the next answer's status
 *   /api/switches?next=401&code=SESSION_REVOKED&path=/profile&times=2
 *   /api/switches?delay=3000                                  each answer waits so many milliseconds
 *   /api/switches?flags=older-screens                         or all-on, all-off
 *   /api/switches?off=circle_enabled,session_v2_enabled       these feature flags; none when it is empty
 *   /api/switches?sms=off                                     phone numbers sign in without a code
 *   /api/switches?phone=required                              who has no phone number must add one
 *   /api/switches?tokens=expired                              every access token has to be renewed
 *   /api/switches?publish=biology&questions=100               a new version of a subject, with so many questions
 *   /api/switches?cut=20000                                   the next package breaks off after so many bytes
 *   /api/switches?checksum=wrong                              links to packages name a wrong checksum
 *   /api/switches?envelope=2                                  packages come in this version of the format
 *   /api/switches?syncPage=50                                 so many items on a page of the content sync
 *   /api/switches?joined=no                                   the student has yet to join Circle
 *   /api/switches?age=15                                      how old Circle takes the student for; or unknown
 *   /api/switches?next=404&path=/community&times=50           Circle is not open here
 *
 * They hold until the server ends; the address answers what is set.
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
  /** The error response for the next `times` calls below `path`. */
  refusing: { status: number; code?: string; error?: string; path: string; times: number } | null;
}

export const switchesAtRest = (): Switches => ({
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

interface Steered {
  editions: Editions;
  switches: Switches;
  sessions: Sessions;
}

export const switchboard = ({ editions, switches, sessions }: Steered) =>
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
