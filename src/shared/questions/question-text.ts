import { explanationTablesToHtml } from "~/lib/rich-text/explanation-tables.ts";
import { richText } from "../../core/rich-text.ts";
import { fixMathContent } from "./fix-math.ts";

/** Shows a text from the question bank or a test result, with its formulas. */
export const questionText = (tag: "div" | "span" | "p", html: string, className = "") =>
  richText(tag, fixMathContent(html), className);

export const explanationText = (text: string) =>
  questionText("div", explanationTablesToHtml(text), "reading");
