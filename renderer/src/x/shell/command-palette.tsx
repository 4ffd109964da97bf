import { lazy, Suspense, useEffect, useState } from "react";
import { bridge } from "~/lib/bridge.ts";
import { useUiStore } from "~/lib/use-ui-store.ts";

const PaletteDialog = lazy(() => import("./palette-dialog.tsx"));

/**
 * The command palette, which Ctrl+K opens and closes on every page. Its code is loaded when the browser is idle, not
 * at startup.
 */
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

/** Listens for Ctrl+K. In the desktop application the main process intercepts the key and sends an event instead. */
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
