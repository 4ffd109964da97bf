import { gateAllows, sessionFlags } from "../flags.ts";
import { type PageName, pageAt, pages, pathTo } from "../navigation/pages.ts";

interface Shortcut {
  keys: string[];
  label: string;
}

/** Pages by the key that follows "g". */
const GO_TO = {
  h: "home",
  p: "plan",
  l: "learn",
  t: "tests",
  c: "circle",
  f: "flashcards",
  n: "notes",
  m: "mistake-bank",
  r: "review",
  u: "ai-tutor",
  s: "settings",
} as const satisfies Record<string, PageName>;

/** Returns the entries of `GO_TO` that the student may open. */
export const goToPages = () =>
  Object.entries(GO_TO)
    .filter(([, name]) => {
      const { gate } = pageAt(pages[name].path) ?? {};
      return !gate || gateAllows(gate, sessionFlags());
    })
    .map(([key, name]) => ({ key, label: pages[name].label, path: pathTo(name) }));

/** The name of the modifier key for shortcuts. */
export const MODIFIER = /Mac/.test(navigator.userAgent) ? "Cmd" : "Ctrl";

export const GLOBAL_SHORTCUTS: Shortcut[] = [
  { keys: [MODIFIER, "K"], label: "Search" },
  { keys: [MODIFIER, ","], label: "Settings" },
  { keys: ["?"], label: "This list" },
];

export const EXAM_SHORTCUTS: Shortcut[] = [
  { keys: ["A–E", "1–5"], label: "Choose an answer" },
  { keys: ["→", "N"], label: "Next question" },
  { keys: ["←", "P"], label: "Previous question" },
  { keys: ["F"], label: "Flag the question" },
  { keys: ["Ctrl", "Enter"], label: "Submit" },
];
