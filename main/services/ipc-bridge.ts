import { messageOf } from "#common/failure.ts";
import {
  type Channel,
  groups,
  type Handlers,
  type Mutations,
  mutations,
  type Queries,
  queries,
} from "../contract.ts";
import { bankHandlers } from "../db/bank-handlers.ts";
import type { QuestionBank } from "../db/connection.ts";
import { getLocalBundle } from "../db/content/local-bundles.ts";
import { readMeta } from "../db/db-meta.ts";
import type { Shell } from "../shell/interface.ts";
import { type Application, type Log, serve } from "./application.ts";
import { onBank, whenReady } from "./bank-gate.ts";
import { checkArguments } from "./check-arguments.ts";
import { withReserve } from "./disk-reserve.ts";

type Run = (bank: QuestionBank, ...args: unknown[]) => unknown;

const served = new WeakSet<Shell>();

/** Mutations that install or remove content. All others store a student's work, which may use the disk's reserve. */
const CONTENT_CHANGES = ["applyContentSyncPage", "installSubjectBundle", "removeSubjectContent"];

/** Registers the handlers of all typed channels. Calls wait until the bank is open. */
export function register({ shell, log, folder, userData }: Application) {
  if (served.has(shell)) return;
  served.add(shell);
  serve(shell, groups.db.renewedAt, async () => {
    await whenReady();
    return readMeta(userData).renewedAt ?? null;
  });
  const runs: { [name: string]: unknown } = {
    ...bankHandlers,
    getLocalBundle: (_: QuestionBank, slug: string) => getLocalBundle(folder, slug),
  } satisfies Handlers<Queries & Mutations, [bank: QuestionBank]>;
  for (const [group, channels] of Object.entries({ query: queries, mutation: mutations })) {
    for (const [name, channel] of Object.entries<Channel>(channels)) {
      const answer = runs[name] as Run;
      const isWork = group === "mutation" && !CONTENT_CHANGES.includes(name);
      const run: Run = isWork ? (...args) => withReserve(userData, () => answer(...args)) : answer;
      shell.handle(`${group}:${name}`, handlerFor(`${group}:${name}`, channel, run, log));
    }
  }
}

const handlerFor =
  (name: string, { positions }: Channel, run: Run, log: Log) =>
  async (...args: unknown[]) => {
    const checked = checkArguments(positions, args);
    if (!checked.success) {
      const issues = checked.issues.map(({ message }) => message).join("; ");
      const refusal = `Invalid arguments for ${name}: ${issues}`;
      log.warn("[ipcBridge] rejected:", refusal);
      throw new Error(refusal);
    }
    await whenReady();
    try {
      return await onBank((bank) => run(bank, ...checked.values));
    } catch (failure) {
      log.error("[ipcBridge]", name, messageOf(failure));
      throw failure;
    }
  };
