import { cleanHtml } from "./clean-html.ts";
import { aroundMath } from "./math.ts";
import { keepUnits } from "./units.ts";

/** A text with markup, without whatever could run and with its formulas typeset. */
export const richHtml = (text: string) => aroundMath(text, (rest) => keepUnits(cleanHtml(rest)));
