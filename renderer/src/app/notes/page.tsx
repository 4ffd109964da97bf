import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { NotesScreen } from "~/components/library/notes-screen.tsx";

export default function NotesPage() {
  return (
    <LearningGate>
      <NotesScreen />
    </LearningGate>
  );
}
