import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { LessonsScreen } from "~/components/lessons/lessons-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function LessonsPage() {
  return (
    <LearningGate>
      <LessonsScreen key={useArrival()} />
    </LearningGate>
  );
}
