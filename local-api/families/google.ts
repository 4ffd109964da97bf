import type { Context } from "hono";
import { html } from "hono/html";
import { google as endpoints, GOOGLE_CALLBACK, KEY_HEADER } from "#common/api/google.ts";
import { AUTH_SERVICE_KEY } from "#common/settings.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";

const ACCOUNT = { email: "ngozi@example.com", name: "Ngozi Bello", google: true };

const NOT_IN_TRIALS = html`<!doctype html>
  <html lang="en">
    <title>Sign in with Google</title>
    <body style="font: 18px sans-serif; margin: 20vh auto; width: 24em">
      <h1>Not in this trial</h1>
      <p>Google sign-in comes with the full version. Go back to Vazuzevu, and sign up with your email address.</p>
    </body>
  </html>`;

/** Replaces Google's sign-in pages with one account to choose, and redirects back to the application. */
export const google = ({ accounts, sessions, isTrial }: Backend) => {
  const checkKey = (context: Context) => {
    if (context.req.header(KEY_HEADER) !== AUTH_SERVICE_KEY) throw httpError(401, { code: "NO_KEY" });
  };
  return routesFor(endpoints, {
    authorize({ context }) {
      // Students who share a computer would share this account, too.
      if (isTrial) return context.html(NOT_IN_TRIALS);
      const account = accounts.byEmail(ACCOUNT.email) ?? accounts.create(ACCOUNT);
      const { accessToken, refreshToken } = sessions.start(account, "Google");
      const answer = new URLSearchParams({
        access_token: accessToken,
        refresh_token: refreshToken,
        expires_in: "3600",
      });
      return context.html(html`<!doctype html>
      <html lang="en">
        <title>Sign in with Google (local)</title>
        <body style="font: 18px sans-serif; margin: 20vh auto; width: 24em">
          <h1>Choose an account</h1>
          <p><a href="${GOOGLE_CALLBACK}#${answer}">${account.name}, ${account.email}</a></p>
          <p>This is the local API's stand-in for Google. The link leads back into Vazuzevu.</p>
        </body>
      </html>`);
    },
    renew({ body, context }) {
      checkKey(context);
      const { accessToken, refreshToken, expiresAt } = sessions.renew(body.refresh_token);
      const expiresIn = expiresAt - Math.floor(Date.now() / 1000);
      return { access_token: accessToken, refresh_token: refreshToken, expires_in: expiresIn };
    },
    user({ context }) {
      checkKey(context);
      const { id, email } = sessions.account(context);
      return { id, email };
    },
    signOut({ context }) {
      checkKey(context);
      sessions.end(sessions.current(context));
    },
  });
};
