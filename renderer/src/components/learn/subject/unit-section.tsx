import clsx from "clsx";
import { BookOpen, CircleCheck, ListChecks, type LucideIcon, RefreshCw } from "lucide-react";
import type { LearnUnit, LessonDoc, ManifestLesson } from "#common/learn/documents.ts";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import { learnHref } from "~/lib/learn/learn-href.ts";
import { type Learner, STANDING_LABEL, skillsVerdict } from "~/lib/learn/learner.ts";
import { UNIT_TEST_LENGTH, unitQuestions } from "~/lib/learn/unit-questions.ts";
import type { SkillStanding } from "~/lib/readiness/learner-model.ts";

interface UnitSectionProps {
  unit: LearnUnit;
  lessons: ManifestLesson[];
  /** Those of the lessons that are on this computer. The test is made from them. */
  docs: LessonDoc[];
  learner: Learner;
}

/** A unit's lessons with the student's mastery, and its test. */
export const UnitSection = ({ unit: { id, title, summary }, lessons, docs, learner }: UnitSectionProps) => (
  <Section title={title} description={summary}>
    {lessons.length > 0 && (
      <Group>
        {lessons.map((lesson) => (
          <LessonRow key={lesson.id} lesson={lesson} learner={learner} />
        ))}
        <Row
          icon={ListChecks}
          title="Test yourself on this unit"
          subtitle={`${questionsIn(docs, learner)}, no hints. Shows which ideas need work.`}
          href={learnHref.unitTest(id, title)}
        />
      </Group>
    )}
  </Section>
);

const NUMBERS = ["One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight", "Nine", "Ten"];

/** The length of the unit's test. Until its lessons have been downloaded, that is the longest. */
function questionsIn(docs: LessonDoc[], learner: Learner) {
  const count = unitQuestions(docs, learner, UNIT_TEST_LENGTH, "").length || UNIT_TEST_LENGTH;
  return `${NUMBERS[count - 1]} question${count === 1 ? "" : "s"}`;
}

const LOOKS: Record<SkillStanding["standing"], { icon: LucideIcon; tone?: string }> = {
  new: { icon: BookOpen },
  learning: { icon: BookOpen, tone: "text-foreground" },
  secure: { icon: CircleCheck, tone: "text-success" },
  review: { icon: RefreshCw, tone: "text-warning" },
};

function LessonRow({ lesson, learner }: { lesson: ManifestLesson; learner: Learner }) {
  const skills = lesson.skills.map(({ id }) => id);
  const { standing, right, of } = skillsVerdict(skills, learner, Date.now());
  const { icon, tone } = LOOKS[standing];
  return (
    <Row
      icon={icon}
      title={lesson.title}
      subtitle={lesson.summary}
      meta={
        <>
          {lesson.minutes} min ·{" "}
          <span className={clsx("font-semibold", tone)}>{STANDING_LABEL[standing]}</span>
          {of > 0 && ` · ${right} of ${of} on your own`}
        </>
      }
      href={learnHref.lesson(lesson.id)}
    />
  );
}
