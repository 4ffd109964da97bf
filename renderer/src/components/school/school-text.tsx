import { useMemo } from "react";
import { RichText } from "~/components/rich-text.tsx";
import { schoolTextToHtml } from "~/lib/school/school-text.ts";

export function SchoolText({ children }: { children: string | undefined }) {
  const html = useMemo(() => schoolTextToHtml(children), [children]);
  if (!html) return null;
  return (
    <RichText as="div" mode="prepared" className="mt-1 max-w-[42em]">
      {html}
    </RichText>
  );
}
