/** Days until a card that was graded into box 1, 2, 3, 4 or 5 is due again. */
export const LEITNER_DAYS = [1, 3, 7, 14, 30] as const;

export const toBox = (wanted: number) => Math.min(LEITNER_DAYS.length, Math.max(1, Math.trunc(wanted)));
