import "./marking-scheme.css";
import { RichText } from "~/components/rich-text.tsx";
import { replaceFormulas } from "~/lib/rich-text/math.ts";
import { renderPlainTables } from "~/lib/rich-text/plain-tables.ts";

/** Returns the text of a written question or scheme; empty if it only has empty tables. */
export const writtenText = (text: string | null) => renderPlainTables(text?.trim() ?? "").trim();

interface WrittenTextProps {
  className?: string;
  children: string;
}

/** Written papers are plain text or HTML; line breaks count in both. */
export const WrittenText = ({ className = "", children }: WrittenTextProps) => (
  <RichText as="div" mode="html" className={`${className} whitespace-pre-line`}>
    {children}
  </RichText>
);

/** A marking scheme with highlighted marks, which makes them easy to count. */
export const MarkingScheme = ({ children }: { children: string }) => (
  <WrittenText className="marking-scheme">{withMarks(children)}</WrittenText>
);

/** A private-use character that replaces "[" in formulas, as in the third root, so that it isn't taken for a mark. */
const BRACKET_OF_FORMULA = "\uE003";

const withMarks = (scheme: string) =>
  replaceFormulas(scheme, (formula) => formula.replaceAll("[", BRACKET_OF_FORMULA))
    .replace(/\[[A-Z]?\d+\]/g, "<mark>$&</mark>")
    .replaceAll(BRACKET_OF_FORMULA, "[");
