import { members } from "../contract.ts";
import type { KeyPress } from "../shell/interface.ts";
import { type Application, tell } from "./application.ts";

/** Shortcuts with Ctrl (Cmd on macOS), which work wherever the focus is in the page. */
const SHORTCUTS = new Map([
  ["k", members.onCommandPaletteToggle],
  [",", members.onNavigateSettings],
]);

export const shortcuts = ({ window }: Application) => ({
  ownKeys: [...SHORTCUTS.keys()].map((key) => `mod+${key}`),
  onKey({ key }: KeyPress) {
    const event = SHORTCUTS.get(key.toLowerCase());
    if (event) tell(window(), event);
  },
});
