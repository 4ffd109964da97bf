import * as z from "zod/mini";
import { del, emptyBody, get, maybe, post } from "./endpoint.ts";

const email = z.string().check(z.trim(), z.minLength(1));
const password = z.string().check(z.minLength(1), z.maxLength(128));

/** The user record that pages store with the session. */
const user = z.looseObject({
  id: maybe(z.string()),
  email: maybe(z.string()),
  name: maybe(z.string()),
  fullName: maybe(z.string()),
  state: maybe(z.string()),
  phone: maybe(z.string()),
  profilePicture: maybe(z.string()),
  photo: maybe(z.string()),
});

export const tokens = z.object({
  accessToken: maybe(z.string()),
  refreshToken: maybe(z.string()),
  /** Epoch seconds. */
  expiresAt: maybe(z.number()),
});

export const session = z.extend(tokens, { sessionId: maybe(z.string()) });
export const signedIn = z.extend(session, { user: maybe(user) });

export type StoredUser = z.output<typeof user>;

/** Accounts with a password, and the session of any account. */
export const auth = {
  login: post("/auth/login", {
    body: z.object({ email, password, deviceLabel: z.optional(z.string()) }),
    response: signedIn,
  }),
  register: post("/auth/register", {
    body: z.union([
      z.object({ name: z.string().check(z.trim(), z.minLength(1), z.maxLength(80)), email, password }),
      // The legacy pages send `fullName`.
      z.object({ fullName: z.string().check(z.trim(), z.maxLength(80)), email, password }),
    ]),
    response: maybe(z.object({ success: maybe(z.boolean()) }), {}),
  }),
  resendVerification: post("/auth/resend-verification", { body: z.object({ email }) }),
  forgotPassword: post("/auth/forgot-password", {
    body: z.object({ email }),
    response: maybe(z.object({ success: maybe(z.boolean()), error: maybe(z.string()) }), {}),
  }),
  refresh: post("/auth/refresh", { body: z.object({ refreshToken: z.string() }), response: tokens }),
  /** `newSession` starts a session after signing in with Google. */
  me: get("/auth/me", {
    query: z.object({ newSession: z.optional(z.literal("1")), deviceLabel: z.optional(z.string()) }),
    response: z.object({ user: maybe(user), sessionId: maybe(z.string()) }),
  }),
  logout: post("/auth/logout", { body: emptyBody }),
  /** An account without a password must have signed in recently. */
  deleteAccount: del("/auth/account", {
    quiet: true,
    body: z.optional(z.object({ password: z.optional(z.string()) })),
    response: maybe(z.object({ success: maybe(z.boolean()), error: maybe(z.string()) }), {}),
  }),
};
