import { lazy, Suspense, useEffect, useState } from "react";
import { bridge } from "~/lib/bridge.ts";
import { useUiStore } from "~/lib/use-ui-store.ts";

const PaletteDialog = lazy(() => import("./palette-dialog.tsx"));

/** Ctrl+K opens and closes it on every page. Its code is read once the computer has a moment, not at the start. */
export function CommandPaletteDialog() {
  const isOpen = useUiStore((state) => state.commandPaletteOpen);
  const [isAtHand, setAtHand] = useState(isOpen);
  usePaletteKey();
  useEffect(() => void window.requestIdleCallback?.(() => setAtHand(true)), []);
  return (
    (isOpen || isAtHand) && (
      <Suspense>
        <PaletteDialog />
      </Suspense>
    )
  );
}

/** The main process takes the key before the page does; a page outside the application hears it itself. */
function usePaletteKey() {
  const toggle = useUiStore((state) => state.toggleCommandPalette);
  useEffect(() => {
    const onKey = (press: KeyboardEvent) => {
      const isOurs = (press.ctrlKey || press.metaKey) && !press.altKey && press.key.toLowerCase() === "k";
      if (!isOurs) return;
      press.preventDefault();
      toggle();
    };
    const stopHearing = bridge()?.onCommandPaletteToggle(toggle);
    window.addEventListener("keydown", onKey);
    return () => {
      stopHearing?.();
      window.removeEventListener("keydown", onKey);
    };
  }, [toggle]);
}
