import { Action } from "~/components/action.tsx";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import { isRunning } from "~/lib/subjects/install-jobs.ts";
import { type ListedSubject, updateLosses } from "~/lib/subjects/subject-list.ts";
import { useInstallJobs } from "~/lib/subjects/use-install-jobs.ts";
import { fmtSize } from "~/lib/words/file-size.ts";
import type { SubjectActions } from "./use-subject-actions.ts";

interface SubjectUpdatesProps {
  subjects: ListedSubject[];
  actions: SubjectActions;
}

/** Lists the subjects with a newer package on the server. Renders nothing if there are none. */
export function SubjectUpdates({ subjects, actions }: SubjectUpdatesProps) {
  const jobs = useInstallJobs();
  if (subjects.length === 0) return null;
  return (
    <Section title={`Updates available · ${subjects.length}`}>
      <Group>
        {subjects.map((subject) => {
          const losses = updateLosses(subject);
          return (
            <Row
              key={subject.slug}
              title={subject.name}
              subtitle={versionsOf(subject)}
              meta={
                losses.length > 0 && (
                  <span className="text-warning">
                    The server's copy has no {losses.join(" or ")} — updating would remove them.
                  </span>
                )
              }
              trailing={
                <Action
                  compact
                  busy={isRunning(jobs[subject.slug]) && "Updating…"}
                  aria-label={`Update ${subject.name}`}
                  onClick={() => actions.download(subject)}
                >
                  Update
                </Action>
              }
            />
          );
        })}
      </Group>
    </Section>
  );
}

function versionsOf({ record, catalog }: ListedSubject) {
  const current =
    record && record.source !== "bundle" ? `Version ${record.version}` : "Currently using bundled content";
  const size = fmtSize(catalog?.fileSize);
  return `${current} → version ${catalog?.version}${size && ` · ${size}`}`;
}
