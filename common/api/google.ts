import * as z from "zod/mini";
import { URL_SCHEME } from "../settings.ts";
import { get, maybe, post } from "./endpoint.ts";

/** The system browser's last page leads here, with the session behind a "#". */
export const GOOGLE_CALLBACK = `${URL_SCHEME}://auth/callback` as const;

/** Carries the application's public key in each call, beside the session. */
export const KEY_HEADER = "x-api-key";

/** Below the address of the hosted authentication service. The first row is for the system browser. */
export const google = {
  authorize: get("/auth/v1/authorize", {
    query: z.object({ provider: z.string(), redirect_to: z.literal(GOOGLE_CALLBACK) }),
  }),
  /** Each refresh token works once. */
  renew: post("/auth/v1/token", {
    body: z.object({ refresh_token: z.string() }),
    answer: z.object({ access_token: z.string(), refresh_token: z.string(), expires_in: z.number() }),
  }),
  user: get("/auth/v1/user", { answer: z.object({ id: z.string(), email: maybe(z.string()) }) }),
  signOut: post("/auth/v1/logout"),
};
