import { useSearchParams } from "react-router";
import { GenerateTestScreen } from "~/components/practice/generate/generate-test-screen.tsx";

export default function GenerateTestPage() {
  const [query] = useSearchParams();
  const subject = query.get("subject");
  return <GenerateTestScreen key={subject} preferred={subject} />;
}
