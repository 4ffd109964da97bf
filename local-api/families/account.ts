import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";
import { hashPassword, isPassword } from "../passwords.ts";
import { otpRefusal, phoneNumber } from "../phone-codes.ts";
import { refusal } from "../refusal.ts";

interface Preference {
  channel: string;
  category: string;
  consent: boolean;
  withdrawn_at: string | null;
}

const preferences = z.array(z.object({ channel: z.string(), category: z.string(), consent: z.boolean() }));
const PROMPT_PAUSE_MS = 86_400_000;

/** Phone number, messages and security of the account that is signed in. */
export function account({ accounts, phoneCodes, sessions, store }: Backend) {
  const preferencesOf = (owner: string) => store.collection<Preference>("preferences", owner);
  const promptOf = (owner: string) => store.collection<number>("phone-prompt", owner);

  function prefer(owner: string, chosen: z.output<typeof preferences>) {
    for (const choice of chosen) {
      const withdrawn_at = choice.consent ? null : new Date().toISOString();
      preferencesOf(owner).put(`${choice.channel}/${choice.category}`, { ...choice, withdrawn_at });
    }
  }

  return new Hono()
    .get("/account/identity", (context) => {
      const { id, phone } = sessions.account(context);
      const seenAt = promptOf(id).get("seen") ?? 0;
      return context.json({
        phone: { e164: phone ?? "", verified: Boolean(phone) },
        phonePrompt: phone
          ? { state: "none", showNow: false }
          : { state: "soft", showNow: Date.now() - seenAt > PROMPT_PAUSE_MS },
        preferences: preferencesOf(id).all(),
      });
    })
    .post("/account/phone/prompt-seen", (context) => {
      promptOf(sessions.account(context).id).put("seen", Date.now());
      return context.json({});
    })
    .post("/account/phone/request", async (context) => {
      const account = sessions.account(context);
      const { phone } = await bodyOf(context, z.object({ phone: z.string(), channel: z.literal("sms") }));
      if (account.phone === phone) return context.json({ alreadyVerified: true });
      if (accounts.byPhone(phone)) throw otpRefusal("PHONE_TAKEN");
      return context.json(phoneCodes.send(phone));
    })
    .post("/account/phone/verify", async (context) => {
      const account = sessions.account(context);
      const given = await bodyOf(context, z.object({ phone: phoneNumber, code: z.string(), preferences }));
      phoneCodes.check(given.phone, given.code);
      accounts.save({ ...account, phone: given.phone });
      prefer(account.id, given.preferences);
      return context.json({});
    })
    .put("/account/preferences", async (context) => {
      const { id } = sessions.account(context);
      prefer(id, (await bodyOf(context, z.object({ preferences }))).preferences);
      return context.json({});
    })
    .get("/account/security", (context) => {
      const account = sessions.account(context);
      const { device, startedAt } = sessions.current(context);
      return context.json({
        signInMethods: {
          password: Boolean(account.password),
          phone: Boolean(account.phone),
          google: Boolean(account.google),
          apple: false,
        },
        currentSession: { isThisDevice: true, device, startedAt },
        retentionDays: 90,
        events: accounts.activity(account).map((event) => ({ ...event, sameNetwork: true })),
      });
    })
    .post("/account/password", async (context) => {
      const account = sessions.account(context);
      const given = await bodyOf(
        context,
        z.object({ currentPassword: z.string(), newPassword: z.string().max(128), deviceLabel: z.string() }),
      );
      if (!account.password || !isPassword(given.currentPassword, account.password)) {
        throw refusal(403, { error: "Your current password is not right." });
      }
      if ([...given.newPassword].length < 8) throw refusal(400, { error: "Use at least 8 characters." });
      const changed = { ...account, password: hashPassword(given.newPassword) };
      accounts.save(changed);
      accounts.record(changed, "Password changed", given.deviceLabel);
      return context.json({ session: sessions.start(changed, given.deviceLabel) });
    })
    .post("/account/sign-out-everywhere", (context) => {
      sessions.revoke(sessions.account(context));
      return context.json({});
    })
    .get("/account/export", (context) => {
      const { password: _, ...account } = sessions.account(context);
      return context.json({ account, records: store.everythingOf(account.id) });
    });
}
