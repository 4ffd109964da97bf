import clsx from "clsx";
import { memo } from "react";
import { Each } from "~/components/each.tsx";
import { Rich } from "~/components/learn/rich.tsx";
import { safeMarkdown } from "~/lib/circle/student-text.ts";

/** What a student wrote, in full. Empty lines part paragraphs; other ends of lines stay where they are. */
export const Words = memo(({ text, className }: { text: string; className?: string }) => (
  <div className={clsx("grid gap-2 wrap-anywhere whitespace-pre-line", className)}>
    <Each of={paragraphs(text)}>
      {(paragraph) => (
        <p>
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
