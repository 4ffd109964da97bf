import { explanationTablesToHtml } from "../rich-text/explanation-tables.ts";
import { mdToHtml } from "../rich-text/markdown.ts";
import { escapeAroundMath } from "../rich-text/math.ts";

/** Converts a teacher's text with lists and tables to HTML. HTML in the text is escaped. */
export const schoolTextToHtml = (text: string | undefined) =>
  mdToHtml(explanationTablesToHtml(escapeAroundMath(text ?? "")));
