import { Navigate, useSearchParams } from "react-router";
import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";

/** What the library held stands in the notes. */
export default function LibraryPage() {
  const [query] = useSearchParams();
  return (
    <LearningGate>
      <Navigate to={pathTo("notes", { subject: query.get("subject") })} replace />
    </LearningGate>
  );
}
