import { ArrowRight, Minus, Plus } from "lucide-react";
import type { ReactNode } from "react";
import { Action } from "~/components/action.tsx";
import { MissingSubjects } from "~/components/subjects/missing-subjects.tsx";
import {
  choicesOf,
  isOwn,
  missingIn,
  planOf,
  sessionOf,
  withMoreMinutes,
  withMoreQuestions,
} from "~/lib/practice/setup/mock-paper.ts";
import { shortageOf, subjectsWithoutQuestions } from "~/lib/practice/setup/test-draft.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";
import { useYearCounts } from "~/lib/use-question-bank.ts";
import type { MockPartProps } from "./mock-part-props.ts";

const STEP = 5;

/** The number of questions and minutes, and the start button. */
export function MockSummary({ paper, onChange }: MockPartProps) {
  const startTest = useStartTest();
  const { rows, total, minutes } = planOf(paper);
  const missing = missingIn(paper);
  const { data: yearCounts = {} } = useYearCounts(paper.subjects);
  const choices = { subjects: choicesOf(paper), yearCounts };
  const unserved = subjectsWithoutQuestions(choices);
  const changeMinutes = (more: number) => onChange(withMoreMinutes(paper, more));
  return (
    <section aria-labelledby="mock-paper" className="paper">
      <header>
        <h2 id="mock-paper" className="label text-band-muted">
          Your paper
        </h2>
        <dl className="mt-2 grid grid-cols-2">
          <Figure name="Questions">{total}</Figure>
          <Figure name="Minutes">
            {minutes}
            {isOwn(paper) && (
              <span className="grid gap-1">
                <Stepper sign="+" label="5 minutes more" onPress={() => changeMinutes(STEP)} />
                <Stepper sign="−" label="5 minutes less" onPress={() => changeMinutes(-STEP)} />
              </span>
            )}
          </Figure>
        </dl>
      </header>
      <div className="grid gap-3 px-5 pt-4 pb-5">
        {rows.length === 0 && <p className="note">Choose your subjects to see the paper.</p>}
        {rows.map(({ subject, questions, minutes }) => (
          <div key={subject} className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
            <span className="strong min-w-0 flex-1">{subject}</span>
            <span className="flex items-center">
              <Stepper
                sign="−"
                label={`5 fewer questions for ${subject}`}
                onPress={() => onChange(withMoreQuestions(paper, subject, -STEP))}
              />
              <span className="w-23 text-center tabular-nums">
                <span className="sr-only">
                  {questions} questions, {minutes} minutes
                </span>
                <span aria-hidden>
                  <b className="font-semibold">{questions}q</b>{" "}
                  <span className="text-muted-foreground">· {minutes}m</span>
                </span>
              </span>
              <Stepper
                sign="+"
                label={`5 more questions for ${subject}`}
                onPress={() => onChange(withMoreQuestions(paper, subject, STEP))}
              />
            </span>
            {!unserved.includes(subject) && <Shortage note={shortageOf(choices, subject)} />}
          </div>
        ))}
        <p className="note mt-1.5">
          Exam conditions: the clock runs down, and you won’t see any answers until you submit.
        </p>
        {unserved.length > 0 && (
          <>
            <p role="status" className="label text-warning">
              Not on this computer yet, so left out of the paper: {unserved.join(", ")}.
            </p>
            <MissingSubjects names={unserved} />
          </>
        )}
        <Action
          kind={unserved.length > 0 ? "secondary" : "primary"}
          disabled={missing !== null}
          className="w-full"
          onClick={() => startTest(sessionOf(paper, new Date()))}
        >
          Start mock exam <ArrowRight size={20} />
        </Action>
        {missing && (
          <p role="status" className="note text-center">
            {missing}
          </p>
        )}
      </div>
    </section>
  );
}

const Figure = ({ name, children }: { name: string; children: ReactNode }) => (
  <div className="flex flex-col-reverse">
    <dt className="note">{name}</dt>
    <dd className="figure flex items-center gap-3">{children}</dd>
  </div>
);

const Shortage = ({ note }: { note: string | null }) =>
  note && (
    <p role="status" className="label basis-full text-warning">
      {note}
    </p>
  );

const SIGNS = { "+": Plus, "−": Minus };

interface StepperProps {
  sign: keyof typeof SIGNS;
  label: string;
  onPress: () => void;
}

function Stepper({ sign, label, onPress }: StepperProps) {
  const Icon = SIGNS[sign];
  return (
    <button type="button" aria-label={label} className="stepper" onClick={onPress}>
      <Icon size={17} />
    </button>
  );
}
