import { CloudDownload } from "lucide-react";
import type { ReactNode } from "react";
import { EmptyState } from "~/components/page-layout.tsx";
import { isWithoutContent } from "~/lib/subjects/subject-list.ts";
import { useSubjectContentCounts } from "~/lib/use-question-bank.ts";
import { MissingSubjects } from "./missing-subjects.tsx";

/** Renders why a page is empty. If the reason is that its subject isn't installed, offers to download it instead. */
export function IfInstalled({ subject, children }: { subject: string; children: ReactNode }) {
  const { data: counts, isLoading } = useSubjectContentCounts([subject]);
  if (isLoading) return null;
  if (!isWithoutContent(counts?.[subject])) return children;
  return (
    <EmptyState
      icon={CloudDownload}
      title="Not on this computer yet"
      description={`Download ${subject} once, and it also works offline.`}
      action={<MissingSubjects names={[subject]} />}
    />
  );
}
