import { useLayoutEffect } from "react";
import { useUiStore } from "../use-ui-store.ts";

/** For a player that fills the window on a page of the frame: the frame is away for as long as it is shown. */
export function useWholeWindow() {
  useLayoutEffect(() => {
    useUiStore.setState({ isWindowTaken: true });
    return () => useUiStore.setState({ isWindowTaken: false });
  }, []);
}
