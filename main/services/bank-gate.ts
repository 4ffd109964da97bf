import { DOWNLOAD_PAGE } from "#common/settings.ts";
import type { QuestionBank } from "../db/connection.ts";
import { isDamage } from "../db/damage.ts";

/* The one question bank of a run: whoever needs it waits here until it is open. */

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
