import { randomUUID } from "node:crypto";
import type { ProfileFields } from "#common/api/profile.ts";
import { hashPassword, type PasswordHash } from "./passwords.ts";
import type { Store } from "./store.ts";

export interface Account {
  id: string;
  email: string;
  name: string;
  /** Missing if the student only signs in by phone or through Google. */
  password?: PasswordHash;
  isVerified: boolean;
  phone?: string;
  google?: boolean;
}

/** An entry of "Recent activity". */
export interface Activity {
  label: string;
  at: string;
  device: string;
}

/** The student's profile. */
export const profileOf = (store: Store, account: string) =>
  store.collection<ProfileFields>("profile", account);

export type Accounts = ReturnType<typeof accountsIn>;

export function accountsIn(store: Store) {
  const accounts = store.collection<Account>("accounts");
  const find = (isWanted: (account: Account) => boolean) => accounts.all().find(isWanted);
  return {
    get: accounts.get,
    all: accounts.all,
    save: (account: Account) => accounts.put(account.id, account),
    byEmail: (email: string) =>
      find((account) => account.email !== "" && account.email === normalised(email)),
    byPhone: (phone: string) => find((account) => account.phone === phone),
    create({
      email = "",
      password,
      ...rest
    }: Partial<Omit<Account, "id" | "password">> & { password?: string }) {
      const account: Account = {
        id: randomUUID(),
        name: "",
        isVerified: true,
        ...rest,
        email: normalised(email),
        ...(password && { password: hashPassword(password) }),
      };
      accounts.put(account.id, account);
      return account;
    },
    record(account: Account, label: string, device = "") {
      const at = new Date().toISOString();
      store.collection<Activity>("activity", account.id).put(randomUUID(), { label, at, device });
    },
    activity: (account: Account) => store.collection<Activity>("activity", account.id).all().reverse(),
    remove({ id }: Account) {
      store.forget(id);
      accounts.remove(id);
    },
  };
}

const normalised = (email: string) => email.trim().toLowerCase();
