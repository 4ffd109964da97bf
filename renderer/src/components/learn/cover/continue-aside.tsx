import { BookOpen } from "lucide-react";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import type { LearnHomeData } from "~/lib/learn/learn-home.ts";
import { learnHref } from "~/lib/learn/learn-href.ts";
import { useLearnHome } from "~/lib/learn/use-learn-home.ts";
import { subjectSlugOf } from "~/lib/subjects/subject-names.ts";
import { ContinueRows } from "../continue-rows.tsx";

const MOST_LESSONS = 3;

/** What was begun and what is due, in any subject; a student who has begun nothing sees where to. */
export function ContinueAside({ subject }: { subject: string }) {
  const { data } = useLearnHome();
  if (!data) return null;
  const firstLessons = data.inProgress.length === 0 ? notStarted(data, subject) : [];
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

function notStarted({ docs, states }: LearnHomeData, subject: string) {
  if (!subject) return [];
  const slug = subjectSlugOf(subject);
  const started = new Set(states.map(({ docId }) => docId));
  return docs
    .filter((doc) => subjectSlugOf(doc.subject) === slug && !started.has(doc.id))
    .slice(0, MOST_LESSONS);
}
