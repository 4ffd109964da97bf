import { CloudDownload } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { Action } from "~/components/action.tsx";
import { installJobs, isRunning } from "~/lib/subjects/install-jobs.ts";
import { isWanted, type ListedSubject } from "~/lib/subjects/subject-list.ts";
import { useInstallJobs } from "~/lib/subjects/use-install-jobs.ts";
import { useListedSubjects } from "~/lib/subjects/use-listed-subjects.ts";
import { useServerCatalog } from "~/lib/subjects/use-server-catalog.ts";
import { fmtSize } from "~/lib/words/file-size.ts";
import { InstallJobStatus } from "./install-job-status.tsx";
import { isDownload, useSubjectActions } from "./use-subject-actions.ts";

interface MissingSubjectsProps {
  names: string[];
  compact?: boolean;
  /** Called after all missing subjects have been installed. */
  onAdded?: () => void;
}

/** Offers to download the named subjects that aren't installed, without leaving the page. */
export function MissingSubjects({ names, compact, onAdded }: MissingSubjectsProps) {
  const missing = useMissingSubjects(names);
  const jobs = useInstallJobs();
  const actions = useSubjectActions();
  const [isAdding, setAdding] = useState(false);
  const running = missing.find(({ slug }) => isRunning(jobs[slug]));
  const failed = missing.find(({ slug }) => jobs[slug]?.error);
  const isMissing = missing.length > 0;
  const wasMissing = useRef(false);
  useEffect(() => {
    if (wasMissing.current && !isMissing) onAdded?.();
    wasMissing.current = isMissing;
  }, [isMissing, onAdded]);
  if (!isMissing) return null;

  async function addAll() {
    setAdding(true);
    for (const subject of missing) {
      await actions.add(subject);
      if (installJobs.getState()[subject.slug]?.error) break;
    }
    setAdding(false);
  }

  if (failed && !running) {
    return (
      <div className="order-last basis-full">
        <InstallJobStatus subject={failed} job={jobs[failed.slug]} actions={actions} />
      </div>
    );
  }
  const { pct = 0 } = (running && jobs[running.slug]?.progress) ?? {};
  const busy = running ? `Downloading ${running.name} · ${Math.round(pct)}%` : isAdding && "Downloading…";
  return (
    <Action compact={compact} busy={busy} onClick={addAll}>
      <CloudDownload size={20} /> {offerOf(missing)}
    </Action>
  );
}

function useMissingSubjects(names: string[]) {
  const { data: catalog, isFetchedAfterMount } = useServerCatalog();
  const { addable } = useListedSubjects(names);
  // On a new computer the downloadable subjects and their sizes are unknown until the server responds.
  if (catalog.source === "fallback" && !isFetchedAfterMount) return [];
  return addable.filter(isWanted);
}

/** Returns the button's label, such as "Download Biology · 96 KB". */
function offerOf(missing: ListedSubject[]) {
  const what = missing.length === 1 ? missing[0]?.name : `${missing.length} subjects`;
  const size = fmtSize(missing.reduce((sum, { catalog }) => sum + (catalog?.fileSize ?? 0), 0));
  return `${missing.some(isDownload) ? "Download" : "Add"} ${what}${size && ` · ${size}`}`;
}
