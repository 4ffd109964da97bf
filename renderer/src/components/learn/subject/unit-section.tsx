import clsx from "clsx";
import { BookOpen, CircleCheck, ListChecks, type LucideIcon, RefreshCw } from "lucide-react";
import type { LearnUnit, ManifestLesson } from "#common/learn/documents.ts";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import { learnHref } from "~/lib/learn/learn-href.ts";
import { type Learner, STANDING_LABEL, skillsVerdict } from "~/lib/learn/learner.ts";
import type { SkillStanding } from "~/lib/readiness/learner-model.ts";

interface UnitSectionProps {
  unit: LearnUnit;
  lessons: ManifestLesson[];
  learner: Learner;
}

/** A unit's lessons with the student's mastery, and its test. */
export const UnitSection = ({ unit: { id, title, summary }, lessons, learner }: UnitSectionProps) => (
  <Section title={title} description={summary}>
    {lessons.length > 0 && (
      <Group>
        {lessons.map((lesson) => (
          <LessonRow key={lesson.id} lesson={lesson} learner={learner} />
        ))}
        <Row
          icon={ListChecks}
          title="Test yourself on this unit"
          subtitle="Ten questions, no hints. Shows which ideas need work."
          href={learnHref.unitTest(id, title)}
        />
      </Group>
    )}
  </Section>
);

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
