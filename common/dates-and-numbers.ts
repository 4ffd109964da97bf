/**
 * The day first, as in Nigeria. Most laptops there are set to American English, in which 3 February and 2 March
 * would look alike.
 */
const LOCALE = "en-GB";

/** "12,400" */
export const grouped = (count: number) => count.toLocaleString(LOCALE);

export const dateText = (moment: Date, parts: Intl.DateTimeFormatOptions) =>
  moment.toLocaleString(LOCALE, parts);

/** "14 Dec" */
export const dayAndMonth = (moment: Date) => dateText(moment, { day: "numeric", month: "short" });

/** "14 Dec 2026" */
export const dayMonthYear = (moment: Date) =>
  dateText(moment, { day: "numeric", month: "short", year: "numeric" });

/** "18:20" */
export const timeOfDay = (moment: Date) => dateText(moment, { hour: "2-digit", minute: "2-digit" });

/** "14 Dec, 18:20"; empty if the text isn't a date. */
export const momentInWords = (text: string) =>
  ifMoment(text, { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" });

/** "14/12/2026"; empty if the text isn't a date. */
export const dayInNumbers = (text: string) =>
  ifMoment(text, { day: "numeric", month: "numeric", year: "numeric" });

function ifMoment(text: string, parts: Intl.DateTimeFormatOptions) {
  const moment = new Date(text);
  return Number.isNaN(moment.getTime()) ? "" : dateText(moment, parts);
}
