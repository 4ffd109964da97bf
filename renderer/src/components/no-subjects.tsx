import { Database } from "lucide-react";
import { pathTo } from "~/lib/navigation/pages.ts";
import { Action } from "./action.tsx";
import { EmptyState } from "./page-layout.tsx";

interface NoSubjectsProps {
  /** Completes the sentence "everything you need to …". */
  action?: string;
  className?: string;
}

export const NoSubjects = ({ action = "study", className }: NoSubjectsProps) => (
  <EmptyState
    icon={Database}
    title="No subjects yet"
    description={`Add a subject and everything you need to ${action} comes down with it — questions, syllabus and all — and works with no connection afterwards.`}
    action={<Action href={pathTo("subject-manager")}>Add a subject</Action>}
    className={className}
  />
);
