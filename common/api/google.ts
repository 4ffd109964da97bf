import * as z from "zod/mini";
import { URL_SCHEME } from "../settings.ts";
import { get } from "./endpoint.ts";

/** The system browser's last page leads here, with the session behind a "#". */
export const GOOGLE_CALLBACK = `${URL_SCHEME}://auth/callback` as const;

/** Below the address of the hosted authentication service, for the system browser. */
export const google = {
  authorize: get("/auth/v1/authorize", {
    query: z.object({ provider: z.string(), redirect_to: z.literal(GOOGLE_CALLBACK) }),
  }),
};
