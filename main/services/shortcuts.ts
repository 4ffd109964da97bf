import { members } from "../contract.ts";
import type { KeyPress } from "../shell/interface.ts";
import { type Application, tell } from "./application.ts";

/** With Ctrl, or Cmd on macOS: taken before the page sees the key, wherever in the page the focus is. */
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
