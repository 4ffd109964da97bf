import "katex/dist/katex.min.css";
import "../formulas.css";
import clsx from "clsx";
import { memo, useMemo } from "react";
import { Each } from "~/components/each.tsx";
import { type InlineRun, parseInline, spoken } from "~/lib/learn/inline-markup.ts";
import { typesetTex } from "~/lib/rich-text/math.ts";

interface RichProps {
  /** A text in the inline markup of the learning content. */
  md: string;
  className?: string;
}

/** Renders inline markup with typeset formulas. */
export const Rich = memo(({ md, className }: RichProps) => (
  <span className={clsx("rich", className)}>
    <Each of={parseInline(md)}>
      {(run) => (run.t === "math" ? <Formula tex={run.tex} /> : <Words run={run} />)}
    </Each>
  </span>
));

/** Renders text inside a figure, without typesetting formulas. */
export const FigureText = ({ md }: { md: string }) => (
  <Each of={parseInline(md)}>{(run) => (run.t === "math" ? run.tex : <Words run={run} />)}</Each>
);

interface DisplayFormulaProps {
  tex: string;
  /** Read aloud instead of the formula. */
  alt?: string;
}

/** A formula on its own line, which scrolls if it is too wide. */
export const DisplayFormula = ({ tex, alt }: DisplayFormulaProps) => (
  <div role="img" aria-label={alt ?? spoken(tex)} className="rich overflow-x-auto">
    <Formula tex={tex} isDisplay />
  </div>
);

function Formula({ tex, isDisplay = false }: { tex: string; isDisplay?: boolean }) {
  const html = useMemo(() => typesetTex(tex, isDisplay), [tex, isDisplay]);
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the typesetter escapes its input
  return <span dangerouslySetInnerHTML={{ __html: html }} />;
}

function Words({ run: { v, bold, italic } }: { run: Extract<InlineRun, { t: "text" }> }) {
  const Element = bold ? "strong" : italic ? "em" : "span";
  return <Element className={clsx(bold && "font-semibold text-foreground", italic && "italic")}>{v}</Element>;
}
