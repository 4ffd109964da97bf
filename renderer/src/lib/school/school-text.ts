import { explanationTablesToHtml } from "../rich-text/explanation-tables.ts";
import { mdToHtml } from "../rich-text/markdown.ts";
import { escapeAroundMath } from "../rich-text/math.ts";

/** What a teacher wrote, with its lists and tables, as HTML. HTML in it shows as it is written. */
export const schoolTextToHtml = (text: string | undefined) =>
  mdToHtml(explanationTablesToHtml(escapeAroundMath(text ?? "")));
