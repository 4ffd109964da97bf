import { useSearchParams } from "react-router";
import { TestsScreen } from "~/components/practice/overview/tests-screen.tsx";

export default function TestsPage() {
  const [query] = useSearchParams();
  return <TestsScreen key={query.toString()} request={Object.fromEntries(query)} />;
}
