import "../learn/figure/figure.css";
import "../learn/player/player.css";
import "./lessons.css";
import { Check, Clock, Target } from "lucide-react";
import { useId } from "react";
import { percentOf } from "#common/percent-of.ts";
import { Action } from "~/components/action.tsx";
import { Ring } from "~/components/ring.tsx";
import type { LessonSummary } from "~/lib/lessons/finished-lesson.ts";
import { useWholeWindow } from "~/lib/navigation/use-whole-window.ts";

interface LessonOutcomeProps {
  summary: LessonSummary;
  next?: { title: string; open: () => void };
  onBack: () => void;
}

/** The result of a lesson, with links to the next one. */
export function LessonOutcome({ summary, next, onBack }: LessonOutcomeProps) {
  useWholeWindow();
  const heading = useId();
  const { title, subtitle, correct, graded, seconds, practiseHref } = summary;
  const ratio = graded === 0 ? 1 : correct / graded;
  const hasNext = next !== undefined && next.title !== "";
  return (
    <main className="lesson-end">
      <section aria-labelledby={heading} className="board dark">
        <div className="lesson-result">
          <Ring part={ratio} size={200} grows>
            {graded === 0 ? (
              <Check size={72} />
            ) : (
              <>
                <p className="figure">{percentOf(correct, graded)}%</p>
                <p className="text-muted-foreground">
                  {correct} of {graded}
                </p>
              </>
            )}
          </Ring>
          <div>
            <p className="strong text-primary">Lesson complete</p>
            <h1 id={heading}>{headlineOf(ratio, graded)}</h1>
            <p className="question">{[title, subtitle].filter(Boolean).join(" · ")}</p>
            <p className="mt-2 flex items-center gap-2 text-muted-foreground">
              <Clock size={20} />
              {Math.max(1, Math.round(seconds / 60))} min
            </p>
          </div>
        </div>
      </section>
      <div className="lesson-end-ways flex flex-wrap gap-2.5">
        {hasNext && (
          <Action autoFocus onClick={next.open}>
            Next: {next.title}
          </Action>
        )}
        {practiseHref && (
          <Action kind="secondary" href={practiseHref}>
            <Target size={20} />
            Practise these topics
          </Action>
        )}
        <Action kind="quiet" autoFocus={!hasNext} onClick={onBack}>
          Back to lessons
        </Action>
      </div>
    </main>
  );
}

function headlineOf(ratio: number, graded: number) {
  if (graded === 0) return "Lesson complete";
  if (ratio >= 0.8) return "Strong work";
  return ratio >= 0.5 ? "Good progress" : "Worth another look";
}
