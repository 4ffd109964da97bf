import { useSearchParams } from "react-router";
import { PaperLibraryScreen } from "~/components/practice/papers/paper-library-screen.tsx";

export default function PapersPage() {
  const [query] = useSearchParams();
  return <PaperLibraryScreen key={query.toString()} request={Object.fromEntries(query)} />;
}
