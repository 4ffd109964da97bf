import { useSearchParams } from "react-router";
import { TheoryScreen } from "~/components/practice/browse/theory-screen.tsx";

export default function TheoryPage() {
  const [query] = useSearchParams();
  const subject = query.get("subject") ?? "";
  return <TheoryScreen key={subject} given={subject} />;
}
