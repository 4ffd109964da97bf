import { StatePanel } from "~/components/page-kit.tsx";
import { LoadingState } from "~/components/page-layout.tsx";
import { pathTo } from "~/lib/pages.ts";
import { ExamHall } from "../exam-hall/exam-hall.tsx";
import { SittingScreen } from "./sitting-screen.tsx";
import { useActivePlayer } from "./use-player.ts";

/** Sits the one test in progress. */
export function TestTakingScreen() {
  const player = useActivePlayer();
  if (!player) return <LoadingState label="Loading questions…" className="min-h-screen" />;
  if ("error" in player) {
    return (
      <main>
        <StatePanel
          kind="empty"
          title={player.error}
          description="Your earlier results are safe. Start a new test from the Tests page."
          actionLabel="Go to Tests"
          actionHref={pathTo("tests")}
          className="min-h-screen"
        />
      </main>
    );
  }
  const isHall = player.getState().sitting.session.cbt === "jamb";
  return isHall ? <ExamHall player={player} /> : <SittingScreen player={player} />;
}
