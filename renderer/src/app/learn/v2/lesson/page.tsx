import { ExperienceGate } from "~/components/experience-gate.tsx";
import { LessonScreen } from "~/components/learn/player/lesson-screen.tsx";
import { pathTo } from "~/lib/pages.ts";

export default function LessonPage() {
  return (
    <ExperienceGate flag="learn_v2_enabled" fallback={pathTo("learn")}>
      <LessonScreen />
    </ExperienceGate>
  );
}
