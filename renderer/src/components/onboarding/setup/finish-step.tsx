import { ArrowRight } from "lucide-react";
import { Action } from "~/components/action.tsx";
import { Ring } from "~/components/ring.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import type { SetupRun } from "./use-setup-run.ts";

interface FinishStepProps {
  run: SetupRun;
  onRetry: () => void;
}

export function FinishStep({ run: { phase, percent, text, missing }, onRetry }: FinishStepProps) {
  const isDone = phase === "done";
  return (
    <div className="grid justify-items-center text-center">
      <h1 className="title">{isDone ? "You're all set!" : "Setting up Profile…"}</h1>
      <p className="mt-1 min-h-6.5 text-muted-foreground">
        {!isDone
          ? "Downloading resources and preparing your space."
          : missing.length === 0 && "Your subjects are ready to study."}
      </p>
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
      ) : isDone ? (
        <Action href={pathTo("home")}>
          Go to Dashboard <ArrowRight size={20} />
        </Action>
      ) : (
        <Action disabled>Go to Dashboard</Action>
      )}
    </div>
  );
}
