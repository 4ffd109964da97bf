import "./mistake-bank.css";
import { ArrowRight, CircleCheckBig } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { EmptyState, Page, PageHeader } from "~/components/page-layout.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { ALL_MISTAKES, mistakesIn } from "~/lib/practice/history/mistake-bank.ts";
import { type MistakeEntry, mistakesBySubject } from "~/lib/practice/history/mistake-ledger.ts";
import { useMistakes } from "~/lib/practice/history/use-mistakes.ts";
import { buildRetrySession } from "~/lib/practice/session-builders.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";
import { MistakeFilters } from "./mistake-filters.tsx";
import { MistakeList } from "./mistake-list.tsx";

export function MistakeBankScreen() {
  const mistakes = useMistakes();
  const [filter, setFilter] = useState(ALL_MISTAKES);
  const [selected, setSelected] = useState<ReadonlySet<string>>(new Set());
  const startTest = useStartTest();

  const shown = mistakesIn(filter, mistakes);
  const chosen = mistakes.filter(({ question }) => selected.has(question.id));
  const practise = (entries: MistakeEntry[]) => {
    const questions = mistakesBySubject(entries);
    return startTest(buildRetrySession(questions, Object.keys(questions)));
  };

  return (
    <Page width="wide">
      <PageHeader
        title="Your mistakes"
        description="Every question you have not yet got right. Answer one correctly in practice and it leaves this list."
        back={pathTo("tests")}
        backLabel="Back to Tests"
        actions={
          mistakes.length > 0 && (
            <Action kind={chosen.length > 0 ? "secondary" : "primary"} onClick={() => practise(shown)}>
              Practise {filter.subject === null ? "all" : "these"} ({shown.length}) <ArrowRight size={20} />
            </Action>
          )
        }
      />
      {mistakes.length === 0 ? (
        <EmptyState
          icon={CircleCheckBig}
          title="No mistakes here"
          description="Questions you miss in tests and practice collect here so you can drill them."
          action={<Action href={pathTo("tests")}>Start a test</Action>}
        />
      ) : (
        <div className="mistakes">
          <MistakeFilters mistakes={mistakes} filter={filter} onFilter={setFilter} />
          <section aria-label="Mistakes">
            {chosen.length > 0 && (
              <div className="selection-bar">
                <p role="status" className="strong flex-1">
                  {chosen.length} selected
                </p>
                <Action kind="quiet" compact onClick={() => setSelected(new Set())}>
                  Clear
                </Action>
                <Action compact onClick={() => practise(chosen)}>
                  Practise selected
                </Action>
              </div>
            )}
            <MistakeList mistakes={shown} selected={selected} onSelect={setSelected} />
          </section>
        </div>
      )}
    </Page>
  );
}
