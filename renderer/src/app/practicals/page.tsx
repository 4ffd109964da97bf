import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { PracticalsScreen } from "~/components/practicals/practicals-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function PracticalsPage() {
  return (
    <LearningGate>
      <PracticalsScreen key={useArrival()} />
    </LearningGate>
  );
}
