import { ArrowRight, Target } from "lucide-react";
import { useState } from "react";
import { getInstalledSubjectNames } from "~/lib/account/user-stats.ts";
import { chooseHubStep } from "~/lib/home/hub-next-step.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { getTestHistory } from "~/lib/practice/history/history.ts";
import { getActiveTestSession, isOverdue } from "~/lib/practice/test-session.ts";
import { usePrepScore } from "~/lib/readiness/use-prep-score.ts";
import { useSubjectNames } from "~/lib/subjects/use-subject-names.ts";
import type { HubPartProps } from "./hub-links.tsx";

export function HubNextStepCard({ onGo }: HubPartProps) {
  const [{ title, body, route }] = useState(readStep);
  return (
    <button
      type="button"
      className="flex w-full items-center gap-3 rounded-surface bg-primary px-4.5 py-3 text-left text-primary-foreground hover:bg-primary-hover"
      onClick={() => onGo(route)}
    >
      <span className="min-w-0 flex-1 leading-5.5">
        <span className="strong block">{title}</span>
        {body}
      </span>
      <ArrowRight size={20} />
    </button>
  );
}

function readStep() {
  const activeTest = getActiveTestSession();
  return chooseHubStep({
    activeTest,
    isOver: isOverdue(activeTest),
    subjects: getInstalledSubjectNames(),
    history: getTestHistory(),
    now: Date.now(),
  });
}

export function HubReadinessRow({ onGo }: HubPartProps) {
  const subjects = useSubjectNames();
  const prep = usePrepScore(subjects);
  const score = prep?.empty ? "No score yet" : prep ? `${prep.overall}%` : "…";
  const readiness = subjects.length === 0 ? "No subjects" : score;
  return (
    <button
      type="button"
      aria-label={`Exam readiness, ${readiness}. Opens your performance`}
      className="flex min-h-12 w-full items-center gap-3.5 border-b px-4"
      onClick={() => onGo(pathTo("review"))}
    >
      <Target size={20} className="text-muted-foreground" />
      <span className="flex-1 text-left">Exam readiness</span>
      <b className="figure text-lg/none">{readiness}</b>
    </button>
  );
}
