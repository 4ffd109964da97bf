import { profile as endpoints, type ProfileFields } from "#common/api/profile.ts";
import { profileOf } from "../accounts.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";
import type { Store } from "../store.ts";

export const profile = ({ accounts, sessions, store }: Backend) =>
  routesFor(endpoints, {
    read: ({ context }) => ({ profile: profileOf(store, sessions.account(context).id).get("profile") }),
    save({ body, context }) {
      const account = sessions.account(context);
      const given = Object.entries(body).filter(([, value]) => !isEmpty(value));
      const kept = profileOf(store, account.id).get("profile");
      const changed: ProfileFields = { ...kept, ...Object.fromEntries(given) };
      profileOf(store, account.id).put("profile", changed);
      if (changed.fullName) accounts.save({ ...account, name: changed.fullName });
    },
    async avatar({ context }) {
      const image = avatarOf(store, sessions.account(context).id).get("avatar");
      if (!image) throw httpError(404);
      return (await fetch(image)).blob();
    },
    saveAvatar({ body, context }) {
      avatarOf(store, sessions.account(context).id).put("avatar", body.image);
    },
  });

const avatarOf = (store: Store, account: string) => store.collection<string>("avatar", account);

/** Empty fields don't overwrite stored values, because the application sends whole forms. */
const isEmpty = (value: unknown) =>
  value === undefined || value === null || value === "" || (Array.isArray(value) && value.length === 0);
