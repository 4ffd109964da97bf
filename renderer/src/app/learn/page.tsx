import { useSearchParams } from "react-router";
import { ExperienceSwitch } from "~/components/experience-gate.tsx";
import { LearnCover } from "~/components/learn/cover/learn-cover.tsx";
import { LearningGate } from "~/components/learn/learning-gate.tsx";
import { StudyToolsScreen } from "~/components/library/study-tools-screen.tsx";

export default function LearnPage() {
  const [query] = useSearchParams();
  const studyTools = (
    <LearningGate>
      <StudyToolsScreen />
    </LearningGate>
  );
  return (
    // Remounts the page for another subject, because the command palette changes only the query.
    <ExperienceSwitch
      key={query.get("subject")}
      flag="learn_hub_v2_enabled"
      or="learn_v2_enabled"
      legacy={studyTools}
    >
      <LearnCover />
    </ExperienceSwitch>
  );
}
