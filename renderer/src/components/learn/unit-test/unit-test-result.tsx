import { CircleAlert, CircleCheck } from "lucide-react";
import type { LessonDoc } from "#common/learn/documents.ts";
import { Action } from "~/components/action.tsx";
import { Group, Row } from "~/components/page-kit.tsx";
import { learnHref } from "~/lib/learn/learn-href.ts";
import type { UnitQuestion } from "~/lib/learn/unit-questions.ts";
import { tallySkills } from "~/lib/learn/unit-test.ts";

interface UnitTestResultProps {
  questions: UnitQuestion[];
  lessons: LessonDoc[];
  /** The ids of the questions that were answered right. */
  right: ReadonlySet<string>;
  onLeave: () => void;
}

/** The result of each skill, with links to the lessons of missed ones. */
export const UnitTestResult = ({ questions, lessons, right, onLeave }: UnitTestResultProps) => (
  <>
    <p className="flex items-baseline gap-3">
      <span className="figure">{right.size}</span>
      <span className="lead">of {questions.length}</span>
    </p>
    <p className="mt-2 mb-5 max-w-[36em]">
      on your own. Each idea below shows how you did. Open one you missed to go to the step that teaches it.
    </p>
    <Group label="Ideas of this unit">
      {tallySkills(questions, lessons, right).map((tally) => {
        const isSecure = tally.right === tally.total;
        return (
          <Row
            key={tally.skill}
            icon={isSecure ? CircleCheck : CircleAlert}
            title={tally.title}
            subtitle={`${tally.right} of ${tally.total}`}
            href={isSecure ? undefined : learnHref.lesson(tally.lessonId, tally.stepId)}
          />
        );
      })}
    </Group>
    <Action kind="secondary" className="mt-5" onClick={onLeave}>
      Back to the unit
    </Action>
  </>
);
