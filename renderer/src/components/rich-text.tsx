import "katex/dist/katex.min.css";
import "./formulas.css";
import clsx from "clsx";
import { type ElementType, useMemo } from "react";
import { mathToHtml } from "~/lib/rich-text/math.ts";
import { markdownHtml, richHtml } from "~/lib/rich-text/rich-html.ts";

interface RichTextProps {
  /** The element that contains the text, such as "div" or "p" for a block. */
  as?: ElementType;
  /**
   * "text" escapes all markup except formulas, "html" sanitizes it. Use "prepared" for HTML that is already sanitized
   * and typeset.
   */
  mode?: keyof typeof toHtml;
  className?: string;
  children?: string | null;
}

const toHtml = {
  text: mathToHtml,
  html: richHtml,
  markdown: markdownHtml,
  prepared: (html: string) => html,
};

/** Renders a text with typeset formulas. */
export function RichText({ as: Element = "span", mode = "text", className, children }: RichTextProps) {
  const text = children ?? "";
  const html = useMemo(() => toHtml[mode](text), [text, mode]);
  return (
    <Element
      className={clsx("rich-text", className)}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: `toHtml` sanitizes all but "prepared" HTML
      dangerouslySetInnerHTML={{ __html: html }}
    />
  );
}
