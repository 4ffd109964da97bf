import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";
import { refusal } from "../refusal.ts";
import type { Store } from "../store.ts";

const profileFields = z.record(z.string(), z.unknown());
type Profile = z.output<typeof profileFields>;

export const profileOf = (store: Store, account: string) => store.collection<Profile>("profile", account);

export const profile = ({ accounts, sessions, store }: Backend) =>
  new Hono()
    .get("/profile", (context) => {
      const { id } = sessions.account(context);
      return context.json({ profile: profileOf(store, id).get("profile") });
    })
    .put("/profile", async (context) => {
      const account = sessions.account(context);
      const given = Object.entries(await bodyOf(context, profileFields)).filter(
        ([, value]) => !isEmpty(value),
      );
      const kept = profileOf(store, account.id).get("profile");
      const changed = { ...kept, ...Object.fromEntries(given) };
      profileOf(store, account.id).put("profile", changed);
      if (typeof changed.fullName === "string") accounts.save({ ...account, name: changed.fullName });
      return context.json({});
    })
    .get("/profile/avatar", (context) => {
      const { id } = sessions.account(context);
      const image = store.collection<string>("avatar", id).get("avatar");
      const [, type, data] = image?.match(IMAGE) ?? [];
      if (!type || !data) throw refusal(404);
      return context.body(Buffer.from(data, "base64"), 200, { "Content-Type": type });
    })
    .put("/profile/avatar", async (context) => {
      const { id } = sessions.account(context);
      const { image } = await bodyOf(context, z.object({ image: z.string().regex(IMAGE) }));
      store.collection<string>("avatar", id).put("avatar", image);
      return context.json({});
    });

const IMAGE = /^data:(image\/(?:png|jpeg|webp|gif));base64,(.+)$/;

/** A field that says nothing keeps what is known, as the application sends whole forms. */
const isEmpty = (value: unknown) =>
  value === null || value === "" || (Array.isArray(value) && value.length === 0);
