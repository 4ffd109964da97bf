import { LOCALE } from "#common/locale.ts";

/** "14 Dec, 18:20"; nothing for a text that is no moment. */
export const momentInWords = (text: string) =>
  inWords(text, { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" });

/** "14/12/2026", likewise. */
export const dayInNumbers = (text: string) =>
  inWords(text, { day: "numeric", month: "numeric", year: "numeric" });

function inWords(text: string, parts: Intl.DateTimeFormatOptions) {
  const moment = new Date(text);
  return Number.isNaN(moment.getTime()) ? "" : moment.toLocaleString(LOCALE, parts);
}

/** "14 Dec", likewise. */
export const dayAndMonth = (moment: Date) =>
  moment.toLocaleDateString(LOCALE, { day: "numeric", month: "short" });
