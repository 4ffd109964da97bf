import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { usePlayer } from "./use-player.ts";

/** Shortcuts for taking a test without the mouse: options by letter or number, others as shown in the footer. */
export function usePlayerKeys(player: Player) {
  const isRunning = usePlayer(player, ({ phase }) => phase === "running");
  const next = () => player.moveQuestion(1);
  const previous = () => player.moveQuestion(-1);
  const options = [..."abcde"].flatMap((letter, option) => {
    const choose = () => player.chooseOption(option);
    return [
      [letter, choose],
      [String(option + 1), choose],
    ];
  });
  const keys = {
    ...Object.fromEntries(options),
    ArrowRight: next,
    n: next,
    ArrowLeft: previous,
    p: previous,
    f: player.toggleFlag,
    "Ctrl+Enter": player.requestSubmit,
  };
  usePageKeys(isRunning ? keys : {}, { repeats: true });
}
