import { Archive, ArrowLeft, HardDrive, RefreshCw } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import { Link } from "~/components/link.tsx";
import { Group, Pill, Row } from "~/components/page-kit.tsx";
import { Page } from "~/components/page-layout.tsx";
import { API_URL } from "~/lib/api/config.ts";
import { whyFailed } from "~/lib/api/why-failed.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import type { SubjectCatalog } from "~/lib/subjects/catalog.ts";
import {
  hasUpdate,
  installedSummary,
  type ListedSubject,
  listSubjects,
} from "~/lib/subjects/subject-list.ts";
import { useServerCatalog } from "~/lib/subjects/use-server-catalog.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";
import { tell } from "~/lib/tell.ts";
import { useSubjectContentCounts } from "~/lib/use-question-bank.ts";
import { useSignInReason } from "~/lib/use-sync-store.ts";
import { AddSubjects } from "./add-subjects.tsx";
import { InstalledSubjects } from "./installed-subjects.tsx";
import { SubjectUpdates } from "./subject-updates.tsx";
import { useSubjectActions } from "./use-subject-actions.ts";

export function SubjectManagerScreen() {
  const { data: catalog, isFetchedAfterMount, refetch } = useServerCatalog();
  const names = useSubjectNames();
  const versions = useStored(stored.contentVersions);
  const { data: counts = {}, isLoading } = useSubjectContentCounts(names);
  const { dialog, ...actions } = useSubjectActions();

  const list = (offered: SubjectCatalog) => listSubjects(names, offered.subjects, versions, counts);
  const { installed, addable } = list(catalog);

  async function checkForUpdates() {
    const { data: fresh } = await refetch();
    if (fresh?.source === "server") tell.success(updatesIn(list(fresh).installed));
    else tell.error(whyFailed("Could not reach the server — showing the catalog you already had."));
  }

  return (
    <Page className="min-[1600px]:max-w-[1600px]">
      {/* The source is unknown until the first request ends, so that nobody is called offline too early. */}
      <ManagerHeader source={isFetchedAfterMount ? catalog.source : undefined} onCheck={checkForUpdates} />
      {!isLoading && (
        <div className="grid items-start gap-x-6 min-[1600px]:grid-cols-[5fr_7fr]">
          <div>
            <Group className="mb-6">
              <Row
                icon={HardDrive}
                title={installedSummary(installed)}
                subtitle="Stored on this computer and available offline"
              />
            </Group>
            <SubjectUpdates subjects={installed.filter(hasUpdate)} actions={actions} />
            <InstalledSubjects subjects={installed} actions={actions} />
          </div>
          <AddSubjects subjects={addable} isLive={catalog.source === "server"} actions={actions} />
        </div>
      )}
      <p className="note px-1">Content is served from {API_URL.replace(/^https?:\/\//, "")}</p>
      {dialog}
    </Page>
  );
}

function updatesIn(installed: ListedSubject[]) {
  const updates = installed.filter(hasUpdate).length;
  if (updates === 0) return `All ${installed.length} subjects are up to date`;
  return updates === 1 ? "1 subject has an update available" : `${updates} subjects have an update available`;
}

interface ManagerHeaderProps {
  source?: SubjectCatalog["source"];
  onCheck: () => Promise<void>;
}

function ManagerHeader({ source, onCheck }: ManagerHeaderProps) {
  const navigate = useNavigate();
  const [isChecking, setIsChecking] = useState(false);
  const needsSignIn = useSignInReason() !== null;

  const openBackup = () => {
    navigate(pathTo("settings"));
    tell.info("Backup lives in Settings → Storage & data — it saves your progress, not the subjects.");
  };
  const check = () => {
    setIsChecking(true);
    void onCheck().finally(() => setIsChecking(false));
  };
  return (
    <header className="mb-4">
      <Link to={pathTo("settings")} className="link quiet inline-flex items-center gap-1">
        <ArrowLeft size={16} /> Settings
      </Link>
      <div className="mt-1 flex flex-wrap items-center gap-x-3.5 gap-y-2">
        <h1 className="title">Subject Manager</h1>
        {source && (
          <Pill tone={source === "server" ? "right" : "plain"}>
            {needsSignIn && source !== "server" ? "Cached catalog" : SOURCES[source]}
          </Pill>
        )}
        <div className="ml-auto flex gap-2">
          <Action kind="secondary" compact onClick={openBackup}>
            <Archive size={18} /> Backup Data
          </Action>
          <Action kind="secondary" compact busy={isChecking && "Checking…"} onClick={check}>
            <RefreshCw size={18} /> Check Updates
          </Action>
        </div>
      </div>
    </header>
  );
}

const SOURCES = {
  server: "Server connected",
  cache: "Offline — cached catalog",
  fallback: "Offline — bundled catalog",
};
