import { Info } from "lucide-react";
import { Link } from "~/components/link.tsx";
import { Progress } from "~/components/progress.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import type { InstallJob } from "~/lib/subjects/install-jobs.ts";
import type { ListedSubject } from "~/lib/subjects/subject-list.ts";
import { useSignInReason } from "~/lib/use-sync-store.ts";
import type { SubjectActions } from "./use-subject-actions.ts";

interface InstallJobStatusProps {
  subject: ListedSubject;
  job?: InstallJob;
  actions: SubjectActions;
}

/** Shows an install's progress, or its error with ways to continue. */
export function InstallJobStatus({ subject, job, actions }: InstallJobStatusProps) {
  if (job?.error) return <InstallErrorBox subject={subject} error={job.error} actions={actions} />;
  if (!job?.progress) return null;
  const { pct, text } = job.progress;
  return (
    <div className="grid gap-1.5">
      <Progress value={pct} label={`Installing ${subject.name}`} />
      <p className="note tabular-nums">{text}</p>
    </div>
  );
}

interface InstallErrorBoxProps extends Omit<InstallJobStatusProps, "job"> {
  error: NonNullable<InstallJob["error"]>;
}

function InstallErrorBox({ subject, error, actions }: InstallErrorBoxProps) {
  const needsSignIn = useSignInReason() !== null;
  const isRecorded = subject.slug in useStored(stored.contentVersions);
  // Never offers the shipped copy for a fully installed subject, because it would replace all its years. An
  // interrupted install has questions but no install record.
  const isCopyBetter = error.bundleWorthTrying && !isRecorded;
  return (
    <div className="grid gap-1.5">
      <p className="flex gap-2 text-label">
        <Info size={18} className="mt-px text-destructive" />
        {error.message}
      </p>
      <p className="flex flex-wrap gap-x-4 gap-y-1 pl-6.5">
        {needsSignIn ? (
          <Link to={pathTo("login")} className="link">
            Sign in
          </Link>
        ) : (
          <button type="button" className="link" onClick={() => actions.download(subject)}>
            Try again
          </button>
        )}
        {isCopyBetter && (
          <button type="button" className="link text-left" onClick={() => actions.addShippedCopy(subject)}>
            Use the offline copy (latest year only)
          </button>
        )}
      </p>
    </div>
  );
}
