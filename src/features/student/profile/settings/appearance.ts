/*
 * Offers the themes as a group of radio buttons and applies a choice at once, without a save
 * button.
 */
import { loadTheme, setTheme, type Theme } from "~/lib/theme.ts";
import { el, icon } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";

/**
 * The order here is the order on the page. A further theme needs only an entry here, provided that
 * the Theme type allows it.
 */
const THEMES: { theme: Theme; label: string; icon: IconName }[] = [
  { theme: "light", label: "Light", icon: "sun" },
  { theme: "dark", label: "Dark", icon: "moon" },
  { theme: "system", label: "System", icon: "monitor" },
];

export const appearance = el(
  "section",
  {},
  el("h2", { className: "title" }, "Appearance"),
  el("p", { className: "quiet" }, `Choose how Vazuzevu looks. "System" follows your computer's appearance.`),
  el(
    "fieldset",
    { className: "options themes", ariaLabel: "Theme" },
    THEMES.map(({ theme, label, icon: drawing }) =>
      el(
        "label",
        { className: "option" },
        el("input", {
          type: "radio",
          name: "theme",
          checked: theme === loadTheme(),
          // A change event comes only from the radio button that becomes checked, so each one
          // passes its own theme.
          onchange: () => setTheme(theme),
        }),
        icon(drawing),
        label,
      ),
    ),
  ),
);
