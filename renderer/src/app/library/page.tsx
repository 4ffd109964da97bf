import { Navigate, useSearchParams } from "react-router";
import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

/** The library has become part of the notes, so this page redirects there. */
export default function LibraryPage() {
  const [query] = useSearchParams();
  return (
    <LearningGate>
      <Navigate to={pathTo("notes", { subject: query.get("subject") })} replace />
    </LearningGate>
  );
}
