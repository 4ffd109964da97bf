import { Learn2Explain } from "~/components/learn/explain-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function ExplainPage() {
  return <Learn2Explain key={useArrival()} />;
}
