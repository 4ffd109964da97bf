import { useSearchParams } from "react-router";
import { PastPapersScreen } from "~/components/practice/browse/past-papers-screen.tsx";

export default function PastPapersPage() {
  const [query] = useSearchParams();
  const subject = query.get("subject") ?? "";
  return <PastPapersScreen key={subject} given={subject} />;
}
