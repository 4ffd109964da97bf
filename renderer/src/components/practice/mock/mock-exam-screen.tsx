import "../setup/setup.css";
import "./mock.css";
import clsx from "clsx";
import { Check } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { ChoiceCard, Segmented } from "~/components/choices.tsx";
import { Pill, Section } from "~/components/page-kit.tsx";
import { Page, PageHeader } from "~/components/page-layout.tsx";
import { SubjectDot, subjectColours } from "~/components/subject-dot.tsx";
import { AddSubjectsAction } from "~/components/subjects/add-subjects-dialog.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import {
  isEnglish,
  isOwn,
  MOCK_LENGTHS,
  MOCK_SHAPES,
  missingIn,
  newMockPaper,
  shapeOf,
  withLength,
  withShape,
  withSubjectPressed,
} from "~/lib/practice/setup/mock-paper.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";
import { tell } from "~/lib/tell.ts";
import type { MockPartProps } from "./mock-part-props.ts";
import { MockSummary } from "./mock-summary.tsx";

export function MockExamScreen() {
  const subjects = useSubjectNames();
  const [paper, setPaper] = useState(() => newMockPaper(subjects));
  const part = { paper, onChange: setPaper };
  return (
    <Page>
      <PageHeader
        title="Mock exam"
        description="A complete paper, timed like the real thing, or a paper of your own. No answers until you finish."
        back={pathTo("tests")}
        backLabel="Back to Tests"
      />
      <div className="mock">
        <div>
          <Shapes {...part} />
          <Subjects {...part} installed={subjects} />
          {!isOwn(paper) && <Length {...part} />}
        </div>
        <MockSummary {...part} />
      </div>
    </Page>
  );
}

const Shapes = ({ paper, onChange }: MockPartProps) => (
  <Section
    title="Which paper?"
    description="Each exam has its own shape — we set the question count and timing to match. Or build your own."
  >
    <div role="radiogroup" aria-label="Paper" className="mock-shapes">
      {MOCK_SHAPES.map(({ id, label, note }) => (
        <ChoiceCard
          key={id}
          name="mock-shape"
          title={label}
          note={note}
          isChosen={id === paper.shape}
          onChoose={() => onChange(withShape(paper, id))}
        />
      ))}
    </div>
  </Section>
);

function Subjects({ paper, onChange, installed }: MockPartProps & { installed: string[] }) {
  const { subjectCount } = shapeOf(paper);
  const isJamb = paper.shape === "jamb";
  const chosen = paper.subjects.length;

  function press(subject: string) {
    const changed = withSubjectPressed(paper, subject);
    if ("refusal" in changed) tell.error(changed.refusal);
    else onChange(changed);
  }

  return (
    <Section
      title="Your subjects"
      description={
        isOwn(paper)
          ? `Pick up to ${subjectCount}.`
          : `Pick ${subjectCount}${isJamb ? " — English is compulsory" : ""}.`
      }
      meta={
        <span className={clsx("strong tabular-nums", !missingIn(paper) && "text-success")}>
          {isOwn(paper) ? chosen : `${chosen}/${subjectCount}`}
        </span>
      }
    >
      {installed.length === 0 && (
        <div className="card flex flex-wrap items-center justify-between gap-3">
          <p>No subjects downloaded yet — add some in Subject Manager first.</p>
          <Action kind="secondary" compact href={pathTo("subject-manager")}>
            Open Subject Manager
          </Action>
        </div>
      )}
      <div className="flex flex-wrap gap-2">
        {installed.map((name) => (
          <button
            key={name}
            type="button"
            aria-pressed={paper.subjects.includes(name)}
            className="subject subject-toggle"
            style={subjectColours(name)}
            onClick={() => press(name)}
          >
            <SubjectDot subject={name} />
            {name}
            {isJamb && isEnglish(name) && <Pill tone="blue">Required</Pill>}
            <Check size={16} />
          </button>
        ))}
        {installed.length > 0 && <AddSubjectsAction />}
      </div>
    </Section>
  );
}

const Length = ({ paper, onChange }: MockPartProps) => (
  <Section
    title="How long have you got?"
    description="A shorter sitting keeps the same balance between subjects."
  >
    <Segmented
      label="Length"
      items={MOCK_LENGTHS}
      value={paper.length}
      onChange={(length) => onChange(withLength(paper, length))}
    />
  </Section>
);
