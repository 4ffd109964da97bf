import "./marking-scheme.css";
import { RichText } from "~/components/rich-text.tsx";
import { replaceFormulas } from "~/lib/rich-text/math.ts";
import { renderPlainTables } from "~/lib/rich-text/plain-tables.ts";

/** The text of a written question, or its scheme; empty when it holds nothing but empty tables. */
export const writtenText = (text: string | null) => renderPlainTables(text?.trim() ?? "").trim();

interface WrittenTextProps {
  className?: string;
  children: string;
}

/** Written papers come as plain text or as HTML; either way the ends of their lines count. */
export const WrittenText = ({ className = "", children }: WrittenTextProps) => (
  <RichText as="div" mode="html" className={`${className} whitespace-pre-line`}>
    {children}
  </RichText>
);

/** Its marks stand out, so that they can be counted. */
export const MarkingScheme = ({ children }: { children: string }) => (
  <WrittenText className="marking-scheme">{withMarks(children)}</WrittenText>
);

/** A sign for private use: the third root in a formula is no mark. */
const BRACKET_OF_FORMULA = "\uE003";

const withMarks = (scheme: string) =>
  replaceFormulas(scheme, (formula) => formula.replaceAll("[", BRACKET_OF_FORMULA))
    .replace(/\[[A-Z]?\d+\]/g, "<mark>$&</mark>")
    .replaceAll(BRACKET_OF_FORMULA, "[");
