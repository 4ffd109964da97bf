import { FlashcardsScreen } from "~/components/flashcards/flashcards-screen.tsx";
import { LearningGate } from "~/components/learn/learning-gate.tsx";

export default function FlashcardsPage() {
  return (
    <LearningGate>
      <FlashcardsScreen />
    </LearningGate>
  );
}
