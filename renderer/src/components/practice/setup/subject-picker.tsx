import { Check } from "lucide-react";
import { useId } from "react";
import { NoSubjects } from "~/components/no-subjects.tsx";
import { Select } from "~/components/select.tsx";
import { SubjectDot, subjectColours } from "~/components/subject-dot.tsx";
import { AddSubjectsAction } from "~/components/subjects/add-subjects-dialog.tsx";
import { EXAM_BODIES } from "~/lib/practice/setup/builder-options.ts";
import { withExamBody, withoutSubject, withSubject } from "~/lib/practice/setup/test-draft.ts";
import type { DraftProps } from "./draft-props.ts";

export function SubjectPicker({ subjects, draft, onChange }: DraftProps & { subjects: string[] }) {
  const heading = useId();
  return (
    <section aria-labelledby={heading} className="card">
      <header className="mb-3.5 flex flex-wrap items-center justify-between gap-3">
        <h2 id={heading} className="lead">
          Select Subjects
        </h2>
        {/* biome-ignore lint/a11y/noLabelWithoutControl: the label contains the select */}
        <label className="note flex items-center gap-3">
          Exam Body
          <Select
            className="text-body text-foreground"
            items={EXAM_BODIES}
            value={draft.examBody}
            onChange={(body) => onChange(withExamBody(draft, body))}
          />
        </label>
      </header>
      {subjects.length === 0 && <NoSubjects action="build a test" className="border-0 py-0" />}
      <div className="flex flex-wrap gap-2">
        {subjects.map((name) => {
          const isSelected = name in draft.subjects;
          return (
            <button
              key={name}
              type="button"
              aria-pressed={isSelected}
              className="subject subject-toggle"
              style={subjectColours(name)}
              onClick={() => onChange(isSelected ? withoutSubject(draft, name) : withSubject(draft, name))}
            >
              <SubjectDot subject={name} />
              {name}
              <Check size={16} />
            </button>
          );
        })}
        {subjects.length > 0 && <AddSubjectsAction />}
      </div>
    </section>
  );
}
