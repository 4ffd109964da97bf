import { X } from "lucide-react";
import { useId } from "react";
import { IconButton } from "~/components/icon-button.tsx";
import { Select } from "~/components/select.tsx";
import { SubjectDot } from "~/components/subject-dot.tsx";
import { SwitchRow } from "~/components/switch.tsx";
import { QUESTION_COUNT_OPTIONS, TIME_OPTIONS } from "~/lib/practice/setup/builder-options.ts";
import { shortageOf, withChoice, withoutSubject, yearsToChoose } from "~/lib/practice/setup/test-draft.ts";
import type { DraftProps } from "./draft-props.ts";

export function TestPreferences({ draft, onChange }: DraftProps) {
  const heading = useId();
  const names = Object.keys(draft.subjects);
  return (
    <section aria-labelledby={heading} className="surface rows">
      <header className="flex flex-wrap items-baseline justify-between gap-x-4 px-5 pt-3.5 pb-2.5">
        <h2 id={heading} className="lead">
          Test Preferences
        </h2>
        <p className="note">Set questions, year, and time per selected subject.</p>
      </header>
      {names.length === 0 && (
        <p className="px-5 py-4 text-muted-foreground">Select subjects above to configure.</p>
      )}
      {names.map((name) => (
        <SubjectChoiceRow key={name} name={name} draft={draft} onChange={onChange} />
      ))}
      <SwitchRow
        title="Instant Corrections"
        subtitle="View answers immediately after selection"
        checked={draft.instantCorrections}
        onChange={(instantCorrections) => onChange({ ...draft, instantCorrections })}
      />
    </section>
  );
}

const COUNTS = QUESTION_COUNT_OPTIONS.map((count) => ({ id: String(count), label: `${count} Qs` }));
const TIMES = TIME_OPTIONS.map((minutes) => ({ id: String(minutes), label: `${minutes} min` }));

function SubjectChoiceRow({ name, draft, onChange }: DraftProps & { name: string }) {
  const choice = draft.subjects[name];
  const shortage = shortageOf(draft, name);
  if (!choice) return null;
  const change = (part: Partial<typeof choice>) => onChange(withChoice(draft, name, part));
  const years = yearsToChoose(draft, name).map(({ year, count }) => ({
    id: year,
    label: count > 0 ? `${year} · ${count} Qs` : year,
  }));

  return (
    <div className="subject-choice">
      <SubjectDot subject={name} />
      <span className="strong min-w-0 flex-1 truncate" title={name}>
        {name}
      </span>
      <Select
        aria-label={`Year for ${name}`}
        className="w-37"
        items={[{ id: "Random", label: "Random" }, ...years]}
        value={choice.year}
        onChange={(year) => change({ year })}
      />
      <Select
        aria-label={`Number of questions for ${name}`}
        className="w-25"
        items={COUNTS}
        value={choice.qs}
        onChange={(qs) => change({ qs })}
      />
      <Select
        aria-label={`Minutes for ${name}`}
        className="w-26"
        items={TIMES}
        value={choice.time}
        onChange={(time) => change({ time })}
      />
      <IconButton icon={X} label={`Remove ${name}`} onClick={() => onChange(withoutSubject(draft, name))} />
      {shortage && (
        <p role="status" className="label basis-full pb-1.5 text-warning">
          {shortage}
        </p>
      )}
    </div>
  );
}
