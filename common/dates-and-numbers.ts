// The computer's own locale, as in the student's other programs. The examples are British.

/** "12,400" */
export const grouped = (count: number) => count.toLocaleString();

export const dateText = (moment: Date, parts: Intl.DateTimeFormatOptions) =>
  moment.toLocaleString(undefined, parts);

/** "14 Dec" */
export const dayAndMonth = (moment: Date) => dateText(moment, { day: "numeric", month: "short" });

/** "14 Dec 2026" */
export const dayMonthYear = (moment: Date) =>
  dateText(moment, { day: "numeric", month: "short", year: "numeric" });

/** "18:20" */
export const timeOfDay = (moment: Date) => dateText(moment, { hour: "numeric", minute: "2-digit" });

/** "14 Dec, 18:20"; empty if the text isn't a date. */
export const momentInWords = (text: string) =>
  ifMoment(text, { day: "numeric", month: "short", hour: "numeric", minute: "2-digit" });

/** "14/12/2026"; empty if the text isn't a date. */
export const dayInNumbers = (text: string) =>
  ifMoment(text, { day: "numeric", month: "numeric", year: "numeric" });

function ifMoment(text: string, parts: Intl.DateTimeFormatOptions) {
  const moment = new Date(text);
  return Number.isNaN(moment.getTime()) ? "" : dateText(moment, parts);
}

/** The same on every computer, for study days, exam dates and Circle: the day first, as in Nigeria. */
const BRITISH = "en-GB";

export const britishDate = (moment: Date, parts: Intl.DateTimeFormatOptions) =>
  moment.toLocaleString(BRITISH, parts);

export const britishNumber = (count: number) => count.toLocaleString(BRITISH);
