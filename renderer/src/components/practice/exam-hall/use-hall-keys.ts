import type { RefObject } from "react";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import type { Player } from "~/lib/practice/sitting/player.ts";
import { usePlayer } from "../sitting/use-player.ts";

const SCROLL_PX = 80;

/**
 * The keys of the hall, which answers no digits and repeats none that is held down. While the submission is
 * being confirmed only the keys of its dialog work.
 */
export function useHallKeys(player: Player, desk: RefObject<HTMLElement | null>) {
  const isRunning = usePlayer(player, ({ phase }) => phase === "running");
  const next = () => player.moveQuestion(1);
  const previous = () => player.moveQuestion(-1);
  const scroll = (top: number) => () => {
    const text = desk.current?.querySelector(".passage") ?? desk.current?.querySelector(".question-side");
    text?.scrollBy({ top });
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
