import { CloudDownload } from "lucide-react";
import type { ReactNode } from "react";
import { EmptyState } from "~/components/page-layout.tsx";
import { isWanted } from "~/lib/subjects/subject-list.ts";
import { useListedSubjects } from "~/lib/subjects/use-listed-subjects.ts";
import { useSubjectContentCounts } from "~/lib/use-question-bank.ts";
import { MissingSubjects } from "./missing-subjects.tsx";

/** Renders why a page is empty. If the reason is that its subject isn't installed, offers to download it instead. */
export function IfInstalled({ subject, children }: { subject: string; children: ReactNode }) {
  const { isLoading } = useSubjectContentCounts([subject]);
  const { addable } = useListedSubjects([subject]);
  if (isLoading) return null;
  if (!addable.some(isWanted)) return children;
  return (
    <EmptyState
      icon={CloudDownload}
      title="Not on this computer yet"
      description={`Download ${subject} once, and it also works offline.`}
      action={<MissingSubjects names={[subject]} />}
    />
  );
}
