import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";
import { phoneNumber } from "../phone-codes.ts";
import { refusal } from "../refusal.ts";

export function phoneSignIn({ accounts, phoneCodes, sessions, switches }: Backend) {
  function signIn(phone: string) {
    const account = accounts.byPhone(phone) ?? accounts.create({ phone });
    const { id, name } = account;
    return { ...sessions.start(account), user: { id, phone, name } };
  }

  return new Hono()
    .get("/auth/otp/capabilities", (context) =>
      context.json({ smsAvailable: switches.sms === "on", directPhoneLogin: switches.sms === "off" }),
    )
    .post("/auth/otp/request", async (context) => {
      const { phone } = await bodyOf(context, z.object({ phone: z.string(), channel: z.literal("sms") }));
      return context.json(phoneCodes.send(phone));
    })
    .post("/auth/otp/verify", async (context) => {
      const { phone, code } = await bodyOf(context, z.object({ phone: phoneNumber, code: z.string() }));
      phoneCodes.check(phone, code);
      return context.json(signIn(phone));
    })
    .post("/auth/otp/direct", async (context) => {
      const { phone } = await bodyOf(context, z.object({ phone: phoneNumber }));
      if (switches.sms === "on") throw refusal(403, { code: "PHONE_LOGIN_REQUIRES_OTP" });
      return context.json({ success: true, ...signIn(phone) });
    });
}
