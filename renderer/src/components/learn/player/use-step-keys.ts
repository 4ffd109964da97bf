import { useEffect } from "react";

type StepKey = "Escape" | "ArrowLeft" | "ArrowRight";

/** Keys of the whole lesson: Escape alone, the arrows with Alt. */
export function useStepKeys(actions: Record<StepKey, () => void>) {
  useEffect(() => {
    const onKey = (press: KeyboardEvent) => {
      const { key, altKey, ctrlKey, metaKey, defaultPrevented } = press;
      if (defaultPrevented || ctrlKey || metaKey || !(key in actions) || altKey !== (key !== "Escape"))
        return;
      // Alt and an arrow would also leave the page.
      if (altKey) press.preventDefault();
      actions[key as StepKey]();
    };
    window.addEventListener("keydown", onKey);
    return () => window.removeEventListener("keydown", onKey);
  });
}
