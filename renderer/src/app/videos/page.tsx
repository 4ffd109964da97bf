import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { VideosScreen } from "~/components/library/videos-screen.tsx";

export default function VideosPage() {
  return (
    <LearningGate>
      <VideosScreen />
    </LearningGate>
  );
}
