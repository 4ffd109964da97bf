import { FlashcardsScreen } from "~/components/flashcards/flashcards-screen.tsx";
import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function FlashcardsPage() {
  return (
    <LearningGate>
      <FlashcardsScreen key={useArrival()} />
    </LearningGate>
  );
}
