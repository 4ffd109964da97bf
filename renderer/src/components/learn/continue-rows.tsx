import { Play, RefreshCw } from "lucide-react";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import type { LearnHomeData } from "~/lib/learn/learn-home.ts";
import { learnHref } from "~/lib/learn/learn-href.ts";
import { dueReason } from "~/lib/learn/session-plan.ts";

const MAX_LESSONS = 3;

/** The latest unfinished lessons, and the number of due reviews. */
export const ContinueRows = ({ inProgress, dueCount }: Pick<LearnHomeData, "inProgress" | "dueCount">) => (
  <>
    {inProgress.length > 0 && (
      <Section title="Continue">
        <Group>
          {inProgress.slice(0, MAX_LESSONS).map(({ lessonId, title, step, steps, stepTitle }) => (
            <Row
              key={lessonId}
              icon={Play}
              title={title}
              subtitle={`Step ${step + 1} of ${steps}: ${stepTitle}`}
              href={learnHref.lesson(lessonId)}
            />
          ))}
        </Group>
      </Section>
    )}
    {dueCount > 0 && (
      <Group>
        <Row icon={RefreshCw} title="Review" subtitle={dueReason(dueCount)} href={learnHref.review} />
      </Group>
    )}
  </>
);
