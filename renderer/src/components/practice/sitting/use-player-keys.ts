import { useEffect } from "react";
import type { Player } from "~/lib/practice/sitting/player.ts";

const MOVES: Record<string, (player: Player) => void> = {
  arrowright: (player) => player.moveQuestion(1),
  n: (player) => player.moveQuestion(1),
  arrowleft: (player) => player.moveQuestion(-1),
  p: (player) => player.moveQuestion(-1),
  f: (player) => player.toggleFlag(),
};

/** The whole test can be taken without the mouse: options by letter or number, the rest as the footer says. */
export function usePlayerKeys(player: Player) {
  useEffect(() => {
    const onKey = (press: KeyboardEvent) => {
      if (player.getState().phase !== "running" || isMeantElsewhere(press.target)) return;
      const act = actionOf(press);
      if (!act) return;
      press.preventDefault();
      act(player);
    };
    window.addEventListener("keydown", onKey);
    return () => window.removeEventListener("keydown", onKey);
  }, [player]);
}

function actionOf({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): ((player: Player) => void) | undefined {
  if (key === "Enter" && (ctrlKey || metaKey)) return (player) => player.requestSubmit();
  if (ctrlKey || metaKey || altKey) return undefined;
  const option = Math.max("abcde".indexOf(key.toLowerCase()), "12345".indexOf(key));
  return option >= 0 ? (player) => player.chooseOption(option) : MOVES[key.toLowerCase()];
}

/** What is typed into a text, the calculator or any other dialog answers no question. */
const isMeantElsewhere = (target: EventTarget | null) =>
  target instanceof HTMLElement &&
  (target.isContentEditable || target.closest("input, textarea, select, [role=dialog]") !== null);
