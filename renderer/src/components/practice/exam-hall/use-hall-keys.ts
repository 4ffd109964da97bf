import type { RefObject } from "react";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { usePlayer } from "../sitting/use-player.ts";

const SCROLL_PX = 80;

/**
 * Shortcuts of the exam hall, without digits and key repeats. While the submit dialog is open, only its own keys
 * work.
 */
export function useHallKeys(player: Player, desk: RefObject<HTMLElement | null>) {
  const isRunning = usePlayer(player, ({ phase }) => phase === "running");
  const next = () => player.moveQuestion(1);
  const previous = () => player.moveQuestion(-1);
  const scroll = (top: number) => () => {
    const text = desk.current?.querySelector(".passage") ?? desk.current?.querySelector(".question-side");
    text?.scrollBy({ top });
    // With large text, the passage scrolls together with its question.
    text?.parentElement?.scrollBy({ top });
  };
  const options = [..."abcde"].map((letter, option) => [letter, () => player.chooseOption(option)]);
  const keys = {
    ...Object.fromEntries(options),
    n: next,
    ArrowRight: next,
    p: previous,
    ArrowLeft: previous,
    ArrowDown: scroll(SCROLL_PX),
    ArrowUp: scroll(-SCROLL_PX),
    s: player.requestSubmit,
  };
  usePageKeys(isRunning ? keys : {});
}
