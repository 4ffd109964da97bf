/** Whole percent, halves rounded up; 0 when there is nothing to count. */
export const percentOf = (part: number, whole: number) => (whole ? Math.round((100 * part) / whole) : 0);
