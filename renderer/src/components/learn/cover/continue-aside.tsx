import { BookOpen } from "lucide-react";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import { learnHref } from "~/lib/learn/learn-href.ts";
import { useLearnHome } from "~/lib/learn/use-learn-home.ts";
import { subjectSlugOf } from "~/lib/subjects/subject-names.ts";
import { ContinueRows } from "../continue-rows.tsx";

/** Unfinished lessons and due reviews of all subjects; for new students, suggested lessons. */
export function ContinueAside({ subject }: { subject: string }) {
  const { data } = useLearnHome();
  if (!data) return null;
  const slug = subject && subjectSlugOf(subject);
  const isFirstDay = data.inProgress.length === 0;
  const firstLessons = data.notStarted.filter(
    (lesson) => isFirstDay && subjectSlugOf(lesson.subject) === slug,
  );
  if (data.inProgress.length + data.dueCount + firstLessons.length === 0) return null;
  return (
    <aside aria-label="Pick up where you left off" className="cover-aside side-column gap-4.5">
      <ContinueRows {...data} />
      {firstLessons.length > 0 && (
        <Section title="Start here">
          <Group>
            {firstLessons.map(({ id, title, summary }) => (
              <Row key={id} icon={BookOpen} title={title} subtitle={summary} href={learnHref.lesson(id)} />
            ))}
          </Group>
        </Section>
      )}
    </aside>
  );
}
