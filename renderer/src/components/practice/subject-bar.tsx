import type { ReactNode } from "react";
import { Progress } from "~/components/progress.tsx";
import type { ScoreTone } from "~/lib/practice/score-tones.ts";

interface SubjectBarProps {
  subject: string;
  pct: number;
  tone: ScoreTone;
  /** Accessible name of the bar. */
  label: string;
  /** The value as text, shown at the right. */
  children: ReactNode;
}

/** A subject with a progress bar. */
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
