/** "14 Dec, 18:20", in the computer's own language; nothing for a text that is no moment. */
export function momentInWords(text: string) {
  const moment = new Date(text);
  if (Number.isNaN(moment.getTime())) return "";
  return moment.toLocaleString([], { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" });
}

/** "14 Dec", likewise. */
export const dayAndMonth = (moment: Date) =>
  moment.toLocaleDateString([], { day: "numeric", month: "short" });
