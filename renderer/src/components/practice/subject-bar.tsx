import type { ReactNode } from "react";
import { Progress } from "~/components/progress.tsx";
import type { ScoreTone } from "~/lib/practice/score-tones.ts";

interface SubjectBarProps {
  subject: string;
  pct: number;
  tone: ScoreTone;
  /** What the bar measures, for screen readers. */
  label: string;
  /** The same in figures, at the right end. */
  children: ReactNode;
}

/** One subject of a list, as a bar. */
export const SubjectBar = ({ subject, pct, tone, label, children }: SubjectBarProps) => (
  <li className="flex items-center gap-3 leading-5.5">
    <span className="w-36 truncate" title={subject}>
      {subject}
    </span>
    <Progress
      label={label}
      value={pct}
      tone={tone}
      className="flex-1 [&>i]:duration-700 motion-safe:[&>i]:transition-[width]"
    />
    {children}
  </li>
);
