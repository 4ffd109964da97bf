import { useMemo } from "react";
import { RichText } from "~/components/rich-text.tsx";
import { explanationTablesToHtml } from "~/lib/rich-text/explanation-tables.ts";
import { mdToHtml } from "~/lib/rich-text/markdown.ts";
import { escapeAroundMath } from "~/lib/rich-text/math.ts";

/** What a teacher wrote, with its lists and tables. HTML in it shows as it is written. */
export function SchoolText({ children }: { children: string | undefined }) {
  const html = useMemo(() => mdToHtml(explanationTablesToHtml(escapeAroundMath(children ?? ""))), [children]);
  if (!html) return null;
  return (
    <RichText as="div" mode="prepared" className="mt-1 max-w-[42em]">
      {html}
    </RichText>
  );
}
