import { useSearchParams } from "react-router";
import { PerformanceScreen } from "~/components/practice/history/performance-screen.tsx";

export default function ReviewPage() {
  const [query] = useSearchParams();
  const result = query.get("result");
  return <PerformanceScreen key={result} result={result} />;
}
