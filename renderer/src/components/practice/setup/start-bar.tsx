import { ArrowRight } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Link } from "~/components/link.tsx";
import { MissingSubjects } from "~/components/subjects/missing-subjects.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { subjectsWithoutQuestions, type TestDraft, totalsOf } from "~/lib/practice/setup/test-draft.ts";
import { TIME_IS_UP } from "~/lib/practice/setup/unfinished-test.ts";
import { useSessionProgress } from "~/lib/practice/use-session-progress.ts";

/** A bar that stays at the bottom of the window. */
export function StartBar({ draft, onStart }: { draft: TestDraft; onStart: () => void }) {
  const { questions, minutes } = totalsOf(draft);
  const unserved = subjectsWithoutQuestions(draft);
  return (
    <section aria-label="Your test" className="start-bar">
      <p className="min-w-0 flex-1">
        <span className="label mr-3.5 text-muted-foreground max-sm:hidden">Your test</span>
        <span className="figure text-lead sm:whitespace-nowrap">
          {questions} questions · {minutes} min
        </span>
        {unserved.length > 0 && (
          <span role="status" className="label block text-warning">
            Change {unserved.join(", ")} — no questions match.
          </span>
        )}
        <UnfinishedTest />
      </p>
      {unserved.length > 0 && <MissingSubjects compact names={unserved} />}
      <Action disabled={Object.keys(draft.subjects).length === 0 || unserved.length > 0} onClick={onStart}>
        Start test <ArrowRight size={20} />
      </Action>
    </section>
  );
}

/** Warns that starting a new test deletes these answers, as there can only be one test at a time. */
function UnfinishedTest() {
  const progress = useSessionProgress();
  if (!progress?.answered) return null;
  const { answered, total, isOver } = progress;
  return (
    <span className="note block">
      {isOver ? TIME_IS_UP.title : "Replaces your unfinished test"} ({answered} of {total} answered).{" "}
      <Link to={pathTo("test-taking")} className="link">
        {isOver ? TIME_IS_UP.way : "Resume it"}
      </Link>
    </span>
  );
}
