import { useQueryClient } from "@tanstack/react-query";
import { useEffect, useRef, useState } from "react";
import { messageOf } from "#common/failure.ts";
import { downloadLessons, finishSetup, type SetupChoice } from "~/lib/onboarding/finish-setup.ts";
import { outcomeOf } from "~/lib/onboarding/install-all.ts";

export interface SetupRun {
  /** "usable": the set-up is complete, and lessons are still downloading. */
  phase: "running" | "usable" | "done" | "failed";
  percent: number;
  text: string;
  /** Subjects that could not be installed. Set at the end. */
  missing: string[];
  hasLessons: boolean;
}

const BEFORE: SetupRun = { phase: "running", percent: 0, text: "Preparing…", missing: [], hasLessons: false };

/**
 * Runs the last setup step: installs the subjects, then saves the student's choice unless they have left the page. The
 * lessons follow, and continue to download if the student leaves.
 */
export function useSetupRun() {
  const [run, setRun] = useState(BEFORE);
  const running = useRef<AbortController>(null);
  const cache = useQueryClient();
  const change = (news: Partial<SetupRun>) => setRun((before) => ({ ...before, ...news }));

  useEffect(() => () => running.current?.abort(), []);

  async function start(choice: SetupChoice) {
    setRun(BEFORE);
    running.current = new AbortController();
    const { signal } = running.current;
    try {
      const missing = await finishSetup(choice, (percent, text) => change({ percent, text }), signal);
      // Cached queries of the question bank don't include the new subjects.
      void cache.invalidateQueries();
      change({ phase: "usable", percent: 99, text: "Downloading your lessons…", missing });
      const hasLessons = await downloadLessons();
      change({ phase: "done", percent: 100, text: outcomeOf(missing), hasLessons });
    } catch (failure) {
      change({ phase: "failed", text: `Setup failed: ${messageOf(failure)}` });
    }
  }
  return { run, start };
}
