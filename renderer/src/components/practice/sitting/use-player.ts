import { useEffect, useMemo, useState } from "react";
import { useStore } from "zustand";
import { preloadSounds, TEST_SESSION_SOUNDS } from "~/lib/feedback.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { loadActiveRun } from "~/lib/practice/sitting/open-test.ts";
import { createPlayer, type Player, type PlayerState } from "~/lib/practice/sitting/player.ts";
import { runClock, saveChanges } from "~/lib/practice/sitting/player-timers.ts";
import { isSitting } from "~/lib/practice/sitting/sitting.ts";
import { countAnswers } from "~/lib/practice/test-session.ts";

/** The running test; null while loading, or the reason why there is none. */
export function useActivePlayer() {
  const navigate = useNavigate();
  const [opened, setOpened] = useState<Player | { error: string } | null>(null);

  useEffect(() => {
    let isLeft = false;
    preloadSounds(TEST_SESSION_SOUNDS);
    loadActiveRun().then((loaded) => {
      if (!isLeft) setOpened("error" in loaded ? loaded : createPlayer(loaded, navigate));
    });
    return () => {
      isLeft = true;
    };
  }, [navigate]);

  return opened;
}

/** Runs the clock and stores answers while the component is mounted. */
export function usePlayerTimers(player: Player) {
  const isTicking = usePlayer(player, ({ phase, sitting }) => isSitting(phase) && !sitting.session.untimed);
  useEffect(() => saveChanges(player), [player]);
  useEffect(() => (isTicking ? runClock(player) : undefined), [player, isTicking]);
}

/** Selects a part of the player's state; renders again only when that part changes. */
export const usePlayer = <Part>(player: Player, pick: (state: PlayerState) => Part) => useStore(player, pick);

/** Numbers of all, answered and flagged questions. */
export function useCounts(player: Player) {
  const questions = usePlayer(player, ({ sitting }) => sitting.questions);
  return useMemo(() => countAnswers(questions), [questions]);
}
