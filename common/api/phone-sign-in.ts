import * as z from "zod/mini";
import { signedIn } from "./auth.ts";
import { get, maybe, post } from "./endpoint.ts";

/** In international form, such as "+2348030000001". */
const phone = z.string();

/** The response of both requests for a code. */
export const sentCode = z.object({
  resendAfterSeconds: maybe(z.number()),
  /** Only from test servers, which send no text messages. */
  _devCode: maybe(z.string()),
});

export const phoneSignIn = {
  capabilities: get("/auth/otp/capabilities", {
    quiet: true,
    response: z.object({ smsAvailable: maybe(z.boolean()), directPhoneLogin: maybe(z.boolean()) }),
  }),
  requestCode: post("/auth/otp/request", {
    body: z.object({ phone, channel: z.literal("sms") }),
    response: sentCode,
  }),
  verifyCode: post("/auth/otp/verify", { body: z.object({ phone, code: z.string() }), response: signedIn }),
  /** Signs in without a code, if the server can't send messages. The number may be in national format. */
  direct: post("/auth/otp/direct", {
    body: z.object({ phone }),
    response: z.extend(signedIn, {
      success: maybe(z.boolean()),
      error: maybe(z.string()),
      code: maybe(z.string()),
    }),
  }),
};
