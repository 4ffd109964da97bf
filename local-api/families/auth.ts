import { auth as endpoints } from "#common/api/auth.ts";
import type { Account } from "../accounts.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { isPassword } from "../passwords.ts";
import { routesFor } from "../routes.ts";

/** How recent a sign-in must be to confirm the student's identity if the account has no password. */
const RECENT_MS = 15 * 60_000;
const NO_EMAIL =
  "This trial sends no email, so it can't send the link. If your phone number is on your account, sign in with it instead.";

export const auth = ({ accounts, sessions, isTrial }: Backend) =>
  routesFor(endpoints, {
    login({ body }) {
      const account = accounts.byEmail(body.email);
      if (!account?.password || !isPassword(body.password, account.password)) {
        throw httpError(401, { error: "That e-mail address and password do not go together." });
      }
      if (!account.isVerified) throw httpError(403, { error: "EMAIL_NOT_VERIFIED", email: account.email });
      return { ...sessions.start(account, body.deviceLabel), user: userOf(account) };
    },
    register({ body: { email, password, ...names } }) {
      if (accounts.byEmail(email)) {
        throw httpError(409, {
          error: "There is an account with this e-mail address already. Sign in instead.",
        });
      }
      // This server sends no mail, so addresses are verified at once, except those for trying unverified accounts.
      const name = "name" in names ? names.name : names.fullName;
      accounts.create({ name, email, password, isVerified: !email.startsWith("unverified") });
      return { success: true };
    },
    resendVerification({ body }) {
      const account = accounts.byEmail(body.email);
      // Verifies the address, as if the student had clicked the link in the message.
      if (account) accounts.save({ ...account, isVerified: true });
    },
    /** The same response for every address, so that nobody learns who has an account. */
    forgotPassword() {
      if (isTrial) throw httpError(422, { error: NO_EMAIL });
      return { success: true };
    },
    refresh: ({ body }) => sessions.renew(body.refreshToken),
    me: ({ context }) => ({
      user: userOf(sessions.account(context)),
      sessionId: sessions.current(context).id,
    }),
    logout: ({ context }) => sessions.end(sessions.current(context)),
    deleteAccount({ body, context }) {
      const account = sessions.account(context);
      if (account.password && body?.password) {
        if (!isPassword(body.password, account.password)) {
          throw httpError(403, { code: "REAUTH_WRONG_PASSWORD" });
        }
      } else if (Date.now() - Date.parse(sessions.current(context).startedAt) > RECENT_MS) {
        throw httpError(403, { code: "REAUTH_REQUIRED" });
      }
      accounts.remove(account);
      return { success: true };
    },
  });

const userOf = ({ id, email, name, phone }: Account) => ({
  id,
  email,
  name,
  fullName: name,
  phone,
  role: "student",
});
