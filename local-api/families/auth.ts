import { Hono } from "hono";
import * as z from "zod";
import type { Account } from "../accounts.ts";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";
import { isPassword } from "../passwords.ts";
import { refusal } from "../refusal.ts";

const email = z.string().trim().min(1);
const password = z.string().min(1).max(128);

/** Without a password, having signed in just now says that it is the student. */
const RECENT_MS = 15 * 60_000;

export const auth = ({ accounts, sessions }: Backend) =>
  new Hono()
    .post("/auth/login", async (context) => {
      const given = await bodyOf(context, z.object({ email, password, deviceLabel: z.string().optional() }));
      const account = accounts.byEmail(given.email);
      if (!account?.password || !isPassword(given.password, account.password)) {
        throw refusal(401, { error: "That e-mail address and password do not go together." });
      }
      if (!account.isVerified) throw refusal(403, { error: "EMAIL_NOT_VERIFIED", email: account.email });
      return context.json({ ...sessions.start(account, given.deviceLabel), user: userOf(account) });
    })
    .post("/auth/register", async (context) => {
      const given = await bodyOf(
        context,
        z.object({ name: z.string().trim().min(1).max(80), email, password }),
      );
      if (accounts.byEmail(given.email)) {
        throw refusal(409, {
          error: "There is an account with this e-mail address already. Sign in instead.",
        });
      }
      // No mail leaves this server, so an address counts as verified, but for those that try out the opposite.
      accounts.create({ ...given, isVerified: !given.email.startsWith("unverified") });
      return context.json({ success: true });
    })
    .post("/auth/resend-verification", async (context) => {
      const account = accounts.byEmail((await bodyOf(context, z.object({ email }))).email);
      // As if the student had opened the message and followed its link.
      if (account) accounts.save({ ...account, isVerified: true });
      return context.json({});
    })
    // Answers the same for every address, so that nobody learns who has an account.
    .post("/auth/forgot-password", async (context) => {
      await bodyOf(context, z.object({ email }));
      return context.json({});
    })
    .post("/auth/refresh", async (context) => {
      const { refreshToken } = await bodyOf(context, z.object({ refreshToken: z.string() }));
      return context.json(sessions.renew(refreshToken));
    })
    .get("/auth/me", (context) => {
      const account = sessions.account(context);
      return context.json({ user: userOf(account), sessionId: sessions.current(context).id });
    })
    .post("/auth/logout", (context) => {
      sessions.end(sessions.current(context));
      return context.json({});
    })
    .delete("/auth/account", async (context) => {
      const account = sessions.account(context);
      const { password = "" } = await context.req.json().catch(() => ({}));
      if (account.password) {
        if (!isPassword(String(password), account.password))
          throw refusal(403, { code: "REAUTH_WRONG_PASSWORD" });
      } else if (Date.now() - Date.parse(sessions.current(context).startedAt) > RECENT_MS) {
        throw refusal(403, { code: "REAUTH_REQUIRED" });
      }
      accounts.remove(account);
      return context.json({});
    });

const userOf = ({ id, email, name, phone }: Account) => ({
  id,
  email,
  name,
  fullName: name,
  phone,
  role: "student",
});
