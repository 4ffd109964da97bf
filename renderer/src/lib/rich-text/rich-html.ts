import { cleanHtml } from "./clean-html.ts";
import { mdToHtml } from "./markdown.ts";
import { aroundMath } from "./math.ts";
import { keepUnits } from "./units.ts";

/** A text with markup, without whatever could run and with its formulas typeset. */
export const richHtml = (text: string) => aroundMath(text, shown);

/** The same for markdown. */
export const markdownHtml = (text: string) => mdToHtml(text, shown);

const shown = (html: string) => keepUnits(cleanHtml(html));
