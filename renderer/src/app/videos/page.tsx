import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { VideosScreen } from "~/components/library/videos-screen.tsx";
import { useArrival } from "~/lib/navigation/use-arrival.ts";

export default function VideosPage() {
  return (
    <LearningGate>
      <VideosScreen key={useArrival()} />
    </LearningGate>
  );
}
