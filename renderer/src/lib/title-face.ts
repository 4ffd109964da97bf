/** The display face lacks letters such as ẹ, ṣ and ɓ; a title that has one is set whole in the text face. */
export const titleFace = (title: string) => (/[\u0100-\uffff]/.test(title) ? "font-sans font-bold" : "");
