import {
  ALL_MISTAKES,
  type MistakeFilter,
  mistakesIn,
  subjectCounts,
  topicCounts,
} from "~/lib/practice/history/mistake-bank.ts";
import type { MistakeEntry } from "~/lib/practice/history/mistake-ledger.ts";

interface MistakeFiltersProps {
  mistakes: MistakeEntry[];
  filter: MistakeFilter;
  onFilter: (filter: MistakeFilter) => void;
}

export function MistakeFilters({ mistakes, filter, onFilter }: MistakeFiltersProps) {
  const { subject, topic } = filter;
  return (
    <nav aria-label="Filter by subject" className="mistake-filters">
      <Choice
        name="All subjects"
        count={mistakes.length}
        isChosen={subject === null}
        onChoose={() => onFilter(ALL_MISTAKES)}
      />
      {subjectCounts(mistakes).map(({ name, count }) => (
        <div key={name} className="contents">
          <Choice
            name={name}
            count={count}
            isChosen={name === subject}
            onChoose={() => onFilter({ subject: name, topic: null })}
          />
          {name === subject && (
            <Topics
              topics={topicCounts(mistakesIn({ subject, topic: null }, mistakes))}
              chosen={topic}
              onChoose={(topic) => onFilter({ subject, topic })}
            />
          )}
        </div>
      ))}
    </nav>
  );
}

const TOPICS = "mistake-topics";

interface TopicsProps {
  topics: ReturnType<typeof topicCounts>;
  chosen: string | null;
  onChoose: (topic: string | null) => void;
}

const Topics = ({ topics, chosen, onChoose }: TopicsProps) =>
  topics.length > 0 && (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset's legend can't share a line with the topics
    <div role="group" aria-labelledby={TOPICS} className="topics">
      <span id={TOPICS} className="note px-3.5">
        Topics
      </span>
      {topics.map(({ name, count }) => (
        <Choice
          key={name}
          name={name}
          count={count}
          isChosen={name === chosen}
          onChoose={() => onChoose(name === chosen ? null : name)}
        />
      ))}
    </div>
  );

interface ChoiceProps {
  name: string;
  count: number;
  isChosen: boolean;
  onChoose: () => void;
}

const Choice = ({ name, count, isChosen, onChoose }: ChoiceProps) => (
  <button type="button" aria-pressed={isChosen} onClick={onChoose}>
    <span className="min-w-0 flex-1">{name}</span> <span className="tabular-nums">{count}</span>
  </button>
);
