import { useState } from "react";
import { requireBridge } from "~/lib/bridge.ts";
import { useStartTest } from "../setup/use-start-test.ts";
import type { NovelMode } from "./novel-mode.ts";
import type { PaperCatalogEntry } from "./paper-catalog.ts";
import { buildCatalogSession } from "./paper-session.ts";

export type SittingMode = "exam" | "prep";

const NOTHING_THERE =
  "This set could not be opened on this device. Update the subject in Subject Manager and try again.";
const FAILED = "This set could not be opened. Please try again.";

/** Opens a paper as a test. Ignores further clicks while it loads. */
export function useSitPaper(subject: string, novel?: NovelMode) {
  const startTest = useStartTest();
  const [opening, setOpening] = useState<{ key: string; mode: SittingMode } | null>(null);
  const [error, setError] = useState<string | null>(null);

  async function sit(paper: PaperCatalogEntry, mode: SittingMode) {
    if (opening) return;
    setOpening({ key: paper.key, mode });
    setError(null);
    try {
      const { collectionId, examBody, year, paper: number } = paper;
      const rows = await requireBridge().query.getCollectionQuestions(subject, {
        ...{ collectionId, examBody, year, paper: number },
        ...(novel && { novel }),
      });
      if (rows.length === 0) setError(NOTHING_THERE);
      else await startTest(buildCatalogSession(subject, paper, rows, mode));
    } catch {
      setError(FAILED);
    } finally {
      setOpening(null);
    }
  }

  return { sit, opening, error, clearError: () => setError(null) };
}
