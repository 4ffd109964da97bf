import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { NotesScreen } from "~/components/library/notes-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function NotesPage() {
  return (
    <LearningGate>
      <NotesScreen key={useArrival()} />
    </LearningGate>
  );
}
