import { useLayoutEffect } from "react";
import { useUiStore } from "../use-ui-store.ts";

/** Hides the navigation rail while the calling component is mounted, for players that fill the window. */
export function useWholeWindow() {
  useLayoutEffect(() => {
    useUiStore.setState({ isWindowTaken: true });
    return () => useUiStore.setState({ isWindowTaken: false });
  }, []);
}
