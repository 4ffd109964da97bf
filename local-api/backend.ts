import { type Accounts, accountsIn } from "./accounts.ts";
import { type Editions, editionsIn } from "./editions.ts";
import { type PhoneCodes, phoneCodesIn } from "./phone-codes.ts";
import { type PublishedContent, publishedContent } from "./published-content.ts";
import { seedStudent } from "./seed.ts";
import { type Sessions, sessionsIn } from "./sessions.ts";
import { openStore, type Store } from "./store.ts";
import { defaultSwitches, type Switches } from "./switches.ts";
import { type SyncLedger, syncLedger } from "./sync-ledger.ts";

/** The dependencies of all handlers. */
export interface Backend {
  /** True in trials, which students get: they have no accounts that everybody can use. */
  isTrial: boolean;
  store: Store;
  accounts: Accounts;
  sessions: Sessions;
  phoneCodes: PhoneCodes;
  switches: Switches;
  content: PublishedContent;
  editions: Editions;
  ledger: SyncLedger;
}

/** Without a file, everything is kept in memory only. */
export function openBackend(file?: string, content = publishedContent(), { isTrial = false } = {}): Backend {
  const store = openStore(file);
  const accounts = accountsIn(store);
  if (!isTrial) seedStudent(store, accounts);
  return {
    isTrial,
    store,
    accounts,
    sessions: sessionsIn(store, accounts),
    phoneCodes: phoneCodesIn(store, isTrial),
    switches: defaultSwitches(),
    content,
    editions: editionsIn(store, content),
    ledger: syncLedger(store, content),
  };
}
