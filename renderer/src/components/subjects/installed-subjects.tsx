import { CloudDownload, Trash2 } from "lucide-react";
import { grouped } from "#common/dates-and-numbers.ts";
import { IconButton } from "~/components/icon-button.tsx";
import { Group, Pill, Section } from "~/components/page-kit.tsx";
import { EmptyState } from "~/components/page-layout.tsx";
import { isRunning } from "~/lib/subjects/install-jobs.ts";
import { flashcardsOf, type ListedSubject, questionsOf } from "~/lib/subjects/subject-list.ts";
import { useInstallJobs } from "~/lib/subjects/use-install-jobs.ts";
import { InstallJobStatus } from "./install-job-status.tsx";
import { SubjectTile } from "./subject-tile.tsx";
import type { SubjectActions } from "./use-subject-actions.ts";

interface InstalledSubjectsProps {
  subjects: ListedSubject[];
  actions: SubjectActions;
}

export const InstalledSubjects = ({ subjects, actions }: InstalledSubjectsProps) => (
  <Section title="Installed subjects">
    {subjects.length === 0 ? (
      <EmptyState
        title="No subjects installed yet"
        description="Add one below to start practising offline."
      />
    ) : (
      <Group>
        {subjects.map((subject) => (
          <InstalledSubject key={subject.slug} subject={subject} actions={actions} />
        ))}
      </Group>
    )}
  </Section>
);

function InstalledSubject({ subject, actions }: { subject: ListedSubject; actions: SubjectActions }) {
  const { name, slug, record, catalog } = subject;
  const job = useInstallJobs((jobs) => jobs[slug]);
  const isBusy = isRunning(job);
  return (
    <div className="row pr-3">
      <SubjectTile subject={catalog} />
      <div className="grid min-w-0 flex-1 gap-1.5">
        <p className="strong">{name}</p>
        <p className="flex flex-wrap gap-1.5">
          <Pill>{grouped(questionsOf(subject))} questions</Pill>
          <Pill>{grouped(flashcardsOf(subject))} flashcards</Pill>
          {record?.source === "server" ? (
            <Pill>Server · v{record.version}</Pill>
          ) : (
            <Pill tone="warm">Bundled snapshot</Pill>
          )}
        </p>
        <InstallJobStatus subject={subject} job={job} actions={actions} />
      </div>
      {catalog?.hasPackage && (
        <IconButton
          icon={CloudDownload}
          label={`Re-download ${name}`}
          hint="Re-download this subject from the server"
          busy={isBusy}
          onClick={() => actions.download(subject)}
        />
      )}
      <IconButton
        icon={Trash2}
        label={`Remove ${name}`}
        disabled={isBusy}
        onClick={() => actions.remove(subject)}
      />
    </div>
  );
}
