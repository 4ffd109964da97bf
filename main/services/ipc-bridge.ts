import { messageOf } from "#common/failure.ts";
import { DOWNLOAD_PAGE } from "#common/settings.ts";
import {
  type Answerers,
  type Channel,
  groups,
  type Mutations,
  mutations,
  type Queries,
  queries,
} from "../contract.ts";
import type { QuestionBank } from "../db/connection.ts";
import { getLocalBundle } from "../db/content/local-bundles.ts";
import { isDamage } from "../db/damage.ts";
import { readMeta } from "../db/db-meta.ts";
import { answers } from "../db/questions/answers.ts";
import type { Shell } from "../shell/interface.ts";
import { type Application, type Log, serve } from "./application.ts";
import { checkArguments } from "./check-arguments.ts";

type Run = (bank: QuestionBank, ...args: unknown[]) => unknown;

const served = new WeakSet<Shell>();

/** Answers every typed channel. Calls that come before the bank is open wait for it. */
export function register({ shell, log, folder, userData }: Application) {
  if (served.has(shell)) return;
  served.add(shell);
  serve(shell, groups.db.renewedAt, async () => {
    await ready;
    return readMeta(userData).renewedAt ?? null;
  });
  const runs: { [name: string]: unknown } = {
    ...answers,
    getLocalBundle: (_: QuestionBank, slug: string) => getLocalBundle(folder, slug),
  } satisfies Answerers<Queries & Mutations, [bank: QuestionBank]>;
  for (const [group, channels] of Object.entries({ query: queries, mutation: mutations })) {
    for (const [name, channel] of Object.entries<Channel>(channels)) {
      const run = runs[name] as Run;
      shell.handle(`${group}:${name}`, answerer(`${group}:${name}`, channel, run, log));
    }
  }
}

let ready: Promise<QuestionBank>;
setReady(
  Promise.reject(
    new Error(
      "Vazuzevu's local database is not open, so nothing can be read or saved yet. Restart the app. If " +
        `this keeps happening, reinstall it from ${DOWNLOAD_PAGE}. Your downloaded subjects and your ` +
        "progress are not affected.",
    ),
  ),
);

/** Hands over the bank while it is still opening. */
export function setReady(opening: Promise<QuestionBank>) {
  ready = opening;
  // Whoever waits learns of a failure; before that it is nobody's unhandled one.
  opening.catch(() => {});
}

/** The open bank, as soon as there is one; fails with a sentence for the student when there is none. */
export const whenReady = () => ready;

let renew: ((damaged: QuestionBank, damage: unknown) => Promise<QuestionBank>) | undefined;
let lastDamaged: QuestionBank | undefined;

/** Says how a new bank takes the place of one whose file turns out to be damaged. */
export function renewWith(begin: NonNullable<typeof renew>) {
  renew = begin;
}

/** Runs on the open bank, and once more on a new one when that is damaged. */
export async function onBank<Answer>(run: (bank: QuestionBank) => Answer) {
  const bank = await ready;
  try {
    return await run(bank);
  } catch (failure) {
    if (!renew || !isDamage(failure)) throw failure;
    // Several calls may meet the same damage at once.
    if (bank !== lastDamaged) setReady(renew(bank, failure));
    lastDamaged = bank;
    return run(await ready);
  }
}

const answerer =
  (name: string, { positions }: Channel, run: Run, log: Log) =>
  async (...args: unknown[]) => {
    const checked = checkArguments(positions, args);
    if (!checked.success) {
      const issues = checked.issues.map(({ message }) => message).join("; ");
      const refusal = `Invalid arguments for ${name}: ${issues}`;
      log.warn("[ipcBridge] rejected:", refusal);
      throw new Error(refusal);
    }
    await ready;
    try {
      return await onBank((bank) => run(bank, ...checked.values));
    } catch (failure) {
      log.error("[ipcBridge]", name, messageOf(failure));
      throw failure;
    }
  };
