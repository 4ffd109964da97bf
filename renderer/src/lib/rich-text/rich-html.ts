import { cleanHtml } from "./clean-html.ts";
import { mdToHtml } from "./markdown.ts";
import { aroundMath } from "./math.ts";
import { keepUnits } from "./units.ts";

/** Sanitizes a text with HTML and typesets its formulas. */
export const richHtml = (text: string) => aroundMath(text, shown);

/** Converts markdown to HTML, sanitizes it and typesets its formulas. */
export const markdownHtml = (text: string) => mdToHtml(text, shown);

const shown = (html: string) => keepUnits(cleanHtml(html));
