import clsx from "clsx";
import { memo } from "react";
import { Each } from "~/components/each.tsx";
import { Rich } from "~/components/learn/rich.tsx";
import { safeMarkdown } from "~/lib/circle/student-text.ts";

/** The full text of a post or reply. Blank lines separate paragraphs; single line breaks are kept. */
export const Words = memo(({ text, className }: { text: string; className?: string }) => (
  <div className={clsx("grid gap-2 wrap-anywhere whitespace-pre-line", className)}>
    <Each of={paragraphs(text)}>
      {(paragraph) => (
        // A wide formula scrolls by itself.
        <p className="overflow-x-auto overflow-y-hidden">
          <Rich md={paragraph} />
        </p>
      )}
    </Each>
  </div>
));

const paragraphs = (text: string) =>
  safeMarkdown(text)
    .split(/\n{2,}/)
    .map((paragraph) => paragraph.trim())
    .filter(Boolean);
