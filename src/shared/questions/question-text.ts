import { explanationTablesToHtml } from "~/lib/rich-text/explanation-tables.ts";
import { richText } from "../../core/rich-text.ts";
import { fixMathContent } from "./fix-math.ts";

/** A text of the question bank or of a result, as students read it. */
export const questionText = (tag: "div" | "span" | "p", html: string, className = "") =>
  richText(tag, fixMathContent(html), className);

export const explanationText = (text: string) =>
  questionText("div", explanationTablesToHtml(text), "reading");
