import { useEffect, useEffectEvent } from "react";

interface StepKeys {
  onBack: () => void;
  onForward: () => void;
  onEscape: () => void;
}

/**
 * Alt with an arrow key changes the step, also while the student types, which `usePageKeys` doesn't support. The
 * shell has already blocked the browser's own action.
 */
export function useStepKeys({ onBack, onForward, onEscape }: StepKeys) {
  const onKey = useEffectEvent((press: KeyboardEvent) => {
    const { key, altKey, ctrlKey, metaKey, target } = press;
    if (ctrlKey || metaKey || (target instanceof Element && target.closest("[role=dialog]"))) return;
    if (key === "Escape") return onEscape();
    const turn = altKey && { ArrowLeft: onBack, ArrowRight: onForward }[key];
    if (!turn) return;
    press.preventDefault();
    turn();
  });
  useEffect(() => {
    const onKeyDown = (press: KeyboardEvent) => onKey(press);
    window.addEventListener("keydown", onKeyDown);
    return () => window.removeEventListener("keydown", onKeyDown);
  }, []);
}
