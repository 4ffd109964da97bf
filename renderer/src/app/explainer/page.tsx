import { ExplainerScreen } from "~/components/explainer/explainer-screen.tsx";
import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function ExplainerPage() {
  return (
    <LearningGate>
      <ExplainerScreen key={useArrival()} />
    </LearningGate>
  );
}
