import { KEYS } from "../../common/session-keys.ts";
import { STUDENT } from "../../local-api/seed.ts";
import type { RunningApp } from "./running-app.ts";

interface SignIn {
  accessToken: string;
  refreshToken: string;
  expiresAt: number;
  sessionId: string;
  user: object;
}

/** Signs in the local API's student, who is set up, without going through the screens for it. */
export async function signIn({ api, page }: RunningApp) {
  const answer = await fetch(`${api}/auth/login`, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify(STUDENT),
  });
  if (!answer.ok) throw new Error(`The local API refused the sign-in: ${await answer.text()}`);
  const { accessToken, refreshToken, expiresAt, sessionId, user } = (await answer.json()) as SignIn;
  const session = {
    [KEYS.TOKEN]: accessToken,
    [KEYS.REFRESH]: refreshToken,
    [KEYS.TOKEN_EXPIRY]: String(expiresAt),
    [KEYS.SESSION_ID]: sessionId,
    [KEYS.USER]: JSON.stringify(user),
    vazuzevu_setup_complete: "1",
  };
  await page.evaluate((values) => {
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, value);
  }, session);
}
