import { WandSparkles } from "lucide-react";
import { type ReactNode, useId } from "react";
import { Action } from "~/components/action.tsx";
import { choicesOf, Segmented } from "~/components/choices.tsx";
import { Select } from "~/components/select.tsx";
import {
  DIFFICULTY_CHOICES,
  MAX_TOPICS,
  SET_SIZES,
  type SetRequest,
} from "~/lib/practice/setup/generated-test.ts";
import { tell } from "~/lib/tell.ts";
import { useSkillUniverse } from "~/lib/use-question-bank.ts";
import { counted } from "~/lib/words/counted.ts";

interface SetFormProps {
  subjects: string[];
  subject: string;
  onSubject: (name: string) => void;
  request: SetRequest;
  onChange: (request: SetRequest) => void;
  isBusy: boolean;
  onGenerate: () => void;
}

export function SetForm(props: SetFormProps) {
  const { subjects, subject, onSubject, request, onChange, isBusy, onGenerate } = props;
  const { topics, difficulty, count } = request;
  // The URL may name a subject that isn't in the student's list.
  const names = [...new Set([...subjects, subject])].filter(Boolean);
  return (
    <div className="grid gap-3.5">
      <Part title="Subject">
        <Select
          aria-label="Subject"
          className="w-full"
          items={choicesOf(names)}
          value={subject}
          onChange={onSubject}
        />
      </Part>
      <Part
        title="Topics"
        meta={topics.length === 0 ? "Anywhere in the subject" : counted(topics.length, "topic")}
      >
        <Topics
          subject={subject}
          chosen={topics}
          onChoose={(chosen) => onChange({ ...request, topics: chosen })}
        />
      </Part>
      <Part title="Difficulty">
        <div className="grid gap-2">
          {DIFFICULTY_CHOICES.map(({ id, label, note }) => (
            <button
              key={id}
              type="button"
              aria-pressed={id === difficulty}
              className="choice-card py-2.5"
              onClick={() => onChange({ ...request, difficulty: id })}
            >
              <span className="strong">{label}</span>
              <span className="note">{note}</span>
            </button>
          ))}
        </div>
      </Part>
      <Part title="How many questions?">
        <Segmented
          label="How many questions?"
          items={SET_SIZES.map((size) => ({ id: String(size), label: String(size) }))}
          value={String(count)}
          onChange={(id) =>
            onChange({ ...request, count: SET_SIZES.find((size) => String(size) === id) ?? count })
          }
        />
      </Part>
      <div className="generate-bar">
        <Action
          className="w-full"
          disabled={!subject}
          busy={isBusy && "Writing your questions…"}
          onClick={onGenerate}
        >
          <WandSparkles size={20} /> Generate
        </Action>
      </div>
    </div>
  );
}

function Part({ title, meta, children }: { title: string; meta?: string; children: ReactNode }) {
  const heading = useId();
  return (
    <section aria-labelledby={heading} className="card py-3.5">
      <header className="mb-2.5 flex items-baseline justify-between gap-3">
        <h2 id={heading} className="strong">
          {title}
        </h2>
        {meta && <p className="note">{meta}</p>}
      </header>
      {children}
    </section>
  );
}

interface TopicsProps {
  subject: string;
  chosen: string[];
  onChoose: (topics: string[]) => void;
}

function Topics({ subject, chosen, onChoose }: TopicsProps) {
  const { data = [] } = useSkillUniverse(subject);
  if (data.length === 0) {
    return (
      <p className="note">No syllabus for this subject yet — questions will cover the subject generally.</p>
    );
  }

  function toggle(topic: string) {
    if (chosen.includes(topic)) onChoose(chosen.filter((other) => other !== topic));
    else if (chosen.length < MAX_TOPICS) onChoose([...chosen, topic]);
    else tell.plain("Eight topics is the most one set can cover.");
  }

  return (
    <div className="topic-toggles">
      {data.map(({ skillId, topic }) => (
        <button
          key={skillId}
          type="button"
          aria-pressed={chosen.includes(topic)}
          onClick={() => toggle(topic)}
        >
          <i className="checkbox" /> {topic}
        </button>
      ))}
    </div>
  );
}
