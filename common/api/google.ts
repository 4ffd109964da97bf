import * as z from "zod/mini";
import { URL_SCHEME } from "../settings.ts";
import { get, maybe, post } from "./endpoint.ts";

/** The sign-in in the system browser redirects here, with the session after a "#". */
export const GOOGLE_CALLBACK = `${URL_SCHEME}://auth/callback` as const;

/** Header for the application's public key, sent with every call. */
export const KEY_HEADER = "x-api-key";

/** Endpoints of the hosted authentication service. The first one is opened in the system browser. */
export const google = {
  authorize: get("/auth/v1/authorize", {
    query: z.object({ provider: z.string(), redirect_to: z.literal(GOOGLE_CALLBACK) }),
  }),
  renew: post("/auth/v1/token", {
    body: z.object({ refresh_token: z.string() }),
    response: z.object({ access_token: z.string(), refresh_token: z.string(), expires_in: z.number() }),
  }),
  user: get("/auth/v1/user", { response: z.object({ id: z.string(), email: maybe(z.string()) }) }),
  signOut: post("/auth/v1/logout"),
};
