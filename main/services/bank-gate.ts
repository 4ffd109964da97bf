import { DOWNLOAD_PAGE } from "#common/settings.ts";
import type { QuestionBank } from "../db/connection.ts";
import { isDamage } from "../db/damage.ts";

/* Access to the question bank for all services: they wait here until it is open. */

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

/** Sets the bank that is being opened. */
export function setReady(opening: Promise<QuestionBank>) {
  ready = opening;
  // Callers of `whenReady` get the error; this prevents an unhandled rejection if there are none yet.
  opening.catch(() => {});
}

/** Resolves to the bank once it is open; rejects with a message for the student if it can't be opened. */
export const whenReady = () => ready;

let renew: ((damaged: QuestionBank, damage: unknown) => Promise<QuestionBank>) | undefined;
let lastDamaged: QuestionBank | undefined;

/** Says how a new bank takes the place of one whose file turns out to be damaged. */
export function renewWith(begin: NonNullable<typeof renew>) {
  renew = begin;
}

/** Runs on the open bank, and once more on a new one when that is damaged. */
export async function onBank<Result>(run: (bank: QuestionBank) => Result) {
  const bank = await ready;
  try {
    return await run(bank);
  } catch (failure) {
    replaceDamaged(bank, failure);
    return run(await ready);
  }
}

/** Starts to replace a damaged bank by a new one. Throws the failure if it has another cause, or nothing replaces it. */
export function replaceDamaged(bank: QuestionBank, failure: unknown) {
  if (!renew || !isDamage(failure)) throw failure;
  // Several calls may meet the same damage at once.
  if (bank !== lastDamaged) setReady(renew(bank, failure));
  lastDamaged = bank;
}
