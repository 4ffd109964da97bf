import * as z from "zod/mini";
import { session } from "./auth.ts";
import { emptyBody, get, list, maybe, post, put, type ResponseOf } from "./endpoint.ts";
import { sentCode } from "./phone-sign-in.ts";

const choice = z.object({ channel: z.string(), category: z.string(), consent: z.boolean() });

/** The student's consent to messages, with the screen and the version of its text. */
const consent = z.object({ preferences: z.array(choice), source: z.string(), consentVersion: z.string() });

/** Phone number, messages and security of the account that is signed in. */
export const account = {
  identity: get("/account/identity", {
    quiet: true,
    query: z.object({ context: z.string() }),
    response: z.object({
      phone: maybe(z.object({ e164: maybe(z.string(), ""), verified: maybe(z.boolean(), false) })),
      phonePrompt: maybe(
        z.object({
          /** "none", "soft" or "required"; unknown values count as "soft". */
          state: z.string(),
          showNow: maybe(z.boolean(), false),
        }),
      ),
      preferences: list(z.extend(choice, { withdrawn_at: maybe(z.nullable(z.string()), null) })),
    }),
  }),
  phonePromptSeen: post("/account/phone/prompt-seen", { quiet: true, body: emptyBody }),
  requestCode: post("/account/phone/request", {
    quiet: true,
    body: z.object({ phone: z.string(), channel: z.literal("sms") }),
    response: z.extend(sentCode, { alreadyVerified: maybe(z.boolean()) }),
  }),
  verifyCode: post("/account/phone/verify", {
    quiet: true,
    body: z.extend(consent, { phone: z.string(), code: z.string() }),
  }),
  preferences: put("/account/preferences", { quiet: true, body: consent }),
  security: get("/account/security", {
    quiet: true,
    response: z.object({
      signInMethods: z.object({
        password: maybe(z.boolean(), false),
        phone: maybe(z.boolean(), false),
        google: maybe(z.boolean(), false),
        apple: maybe(z.boolean(), false),
      }),
      currentSession: maybe(
        z.object({
          isThisDevice: maybe(z.boolean(), false),
          device: maybe(z.string(), ""),
          startedAt: maybe(z.string(), ""),
        }),
      ),
      events: list(
        z.object({
          label: z.string(),
          at: z.string(),
          device: maybe(z.string(), ""),
          sameNetwork: maybe(z.boolean(), false),
        }),
      ),
    }),
  }),
  /** Ends all other sessions, and returns a new one for this computer. */
  changePassword: post("/account/password", {
    quiet: true,
    body: z.object({
      currentPassword: z.string(),
      newPassword: z.string().check(z.maxLength(128)),
      deviceLabel: z.string(),
    }),
    response: z.object({ session: maybe(session) }),
  }),
  signOutEverywhere: post("/account/sign-out-everywhere", { quiet: true, body: emptyBody }),
  /** Everything that the server knows of the student. */
  export: get("/account/export", { quiet: true, response: z.unknown() }),
};

export type AccountSecurity = ResponseOf<typeof account.security>;
