/** Beyond the letters of Western Europe the display face has only these marks (`fonts.css`). */
const LACKING = /(?![–—‘-”…−])[\u0100-\uffff]/;

/** The display face lacks letters such as ẹ, ṣ and ɓ; a title that has one is set whole in the text face. */
export const titleFace = (title: string) => (LACKING.test(title) ? "font-sans font-bold" : "");
