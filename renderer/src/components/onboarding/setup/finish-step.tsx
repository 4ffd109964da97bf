import { ArrowRight } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Ring } from "~/components/ring.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { SetupRun } from "./use-setup-run.ts";

interface FinishStepProps {
  run: SetupRun;
  onRetry: () => void;
}

export function FinishStep({ run, onRetry }: FinishStepProps) {
  const { phase, percent, text } = run;
  return (
    <div className="grid justify-items-center text-center">
      <h1 className="title">{phase === "done" ? "You're all set!" : "Setting up Profile…"}</h1>
      <p className="mt-1 min-h-6.5 text-muted-foreground">{explanationOf(run)}</p>
      <div className="my-7">
        <Ring part={percent / 100} size={176}>
          <span className="figure text-[2.5rem]">{Math.floor(percent)}%</span>
        </Ring>
      </div>
      <p role="status" className="mb-7 min-h-13 max-w-[42ch]">
        {text}
      </p>
      {phase === "failed" ? (
        <Action onClick={onRetry}>Retry</Action>
      ) : phase === "running" ? (
        <Action disabled>Go to Dashboard</Action>
      ) : (
        <Action href={pathTo("home")}>
          Go to Dashboard <ArrowRight size={20} />
        </Action>
      )}
    </div>
  );
}

function explanationOf({ phase, missing, hasLessons }: SetupRun) {
  if (phase === "usable") return "You can start now, or wait here until your lessons work offline, too.";
  if (phase !== "done") return "Downloading resources and preparing your space.";
  if (!hasLessons)
    return "Your lessons aren't all here yet. They download by themselves when you are online.";
  return missing.length === 0 && "Your subjects are ready to study.";
}
