import { RotateCcw } from "lucide-react";
import { useRef, useState } from "react";
import { Action } from "~/components/action.tsx";
import { Group, Row } from "~/components/page-kit.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { detectWeakness } from "~/lib/practice/history/statistics.ts";
import { useMistakeCount } from "~/lib/practice/history/use-mistakes.ts";
import { fmtRelativeDate } from "~/lib/practice/result/result-labels.ts";
import { historyItemPct, sumOf, type TestResult } from "~/lib/practice/results.ts";
import { buildQuickRetakeSession } from "~/lib/practice/session-builders.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { counted } from "~/lib/words/counted.ts";
import { type Aim, TargetedPractice } from "./targeted-practice.tsx";

/** Tests that start without further choices. `first` is the subject that the page was opened for. */
export function QuickStarts({ subjects, first = subjects[0] }: { subjects: string[]; first?: string }) {
  const history = useStored(stored.testHistory);
  const mistakes = useMistakeCount();
  const [aim, setAim] = useState<Aim>({ subject: first ?? "", topicId: "" });
  const topics = useRef<HTMLSelectElement>(null);
  const weakest = detectWeakness(history, subjects);

  /** Scrolls to the remaining choice. */
  function aimAt(subject: string) {
    setAim({ subject, topicId: "" });
    topics.current?.focus();
    topics.current?.showPicker?.();
  }

  return (
    <aside aria-label="Quicker starts" className="setup-side side-column gap-3.5">
      {weakest && <WeakestSubject {...weakest} onPractise={() => aimAt(weakest.subject)} />}
      <TargetedPractice subjects={subjects} aim={aim} onAim={setAim} topicsRef={topics} />
      <Group>
        <Row icon={RotateCcw} title="Mistake Bank" subtitle={toFix(mistakes)} href={pathTo("mistake-bank")} />
      </Group>
      <QuickRetake history={history} />
    </aside>
  );
}

type WeakestProps = NonNullable<ReturnType<typeof detectWeakness>> & { onPractise: () => void };

const WeakestSubject = ({ subject, avg, sampleSize, onPractise }: WeakestProps) => (
  <section className="card warm">
    <p className="label text-warning">From your last {counted(sampleSize, "test")}</p>
    <h2 className="lead mt-0.5 mb-3">
      {subject} is your weakest subject ({avg}% average)
    </h2>
    <Action kind="secondary" compact onClick={onPractise}>
      Practise {subject}
    </Action>
  </section>
);

function QuickRetake({ history }: { history: TestResult[] }) {
  const startTest = useStartTest();
  return (
    <section className="card">
      <h2 className="lead">Quick Re-take</h2>
      {history.length === 0 && <p className="note mt-1">No tests here yet.</p>}
      {history.slice(0, 3).map((result) => (
        <button
          key={result.id}
          type="button"
          className="mt-2.5 -mb-2.5 block w-full border-t py-2.5 text-left hover:underline"
          onClick={() => startTest(buildQuickRetakeSession(result))}
        >
          <span className="strong block">{result.subjects.map(({ name }) => name).join(" + ")}</span>
          <span className="note">
            {sumOf(result.subjects).total} Qs • {fmtRelativeDate(result.timestamp)} • {historyItemPct(result)}
            %
          </span>
        </button>
      ))}
    </section>
  );
}

function toFix(count: number) {
  if (count === 0) return "Nothing to fix here";
  return `${counted(count, "question")} to fix`;
}
