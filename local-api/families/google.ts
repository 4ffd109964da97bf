import { html } from "hono/html";
import { GOOGLE_CALLBACK, google as rows } from "#common/api/google.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

const ACCOUNT = { email: "ngozi@example.com", name: "Ngozi Bello", google: true };

/** Stands for Google's own pages: one account to choose, and the way back into the application. */
export const google = ({ accounts, sessions }: Backend) =>
  answering(rows, {
    authorize({ context }) {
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
  });
