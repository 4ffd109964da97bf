/** Matches characters that the display font lacks: all but Western European letters and these marks (`fonts.css`). */
const LACKING = /(?![–—‘-”…−])[\u0100-\uffff]/;

/** Returns the text font's classes for titles with letters such as ẹ, ṣ and ɓ, which the display font lacks. */
export const titleFace = (title: string) => (LACKING.test(title) ? "font-sans font-bold" : "");
