import { phoneSignIn as endpoints } from "#common/api/phone-sign-in.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";

export function phoneSignIn({ accounts, phoneCodes, sessions, switches }: Backend) {
  function signIn(phone: string) {
    const account = accounts.byPhone(phone) ?? accounts.create({ phone });
    const { id, name } = account;
    return { ...sessions.start(account), user: { id, phone, name } };
  }

  return routesFor(endpoints, {
    capabilities: () => ({ smsAvailable: switches.sms === "on", directPhoneLogin: switches.sms === "off" }),
    requestCode: ({ body }) => phoneCodes.send(body.phone),
    verifyCode({ body: { phone, code } }) {
      phoneCodes.check(phone, code);
      return signIn(phone);
    },
    direct({ body: { phone } }) {
      if (switches.sms === "on") throw httpError(403, { code: "PHONE_LOGIN_REQUIRES_OTP" });
      return { success: true, ...signIn(phoneCodes.valid(phone.replace(/^0/, "+234"))) };
    },
  });
}
