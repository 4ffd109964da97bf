import { Kbd } from "~/components/key-cap.tsx";
import { MODIFIER } from "~/lib/keyboard/shortcuts.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { loadTheme, setTheme, type Theme } from "~/lib/theme.ts";
import { SettingsSection } from "./settings-section.tsx";

const THEME_OPTIONS: { key: Theme; label: string }[] = [
  { key: "light", label: "Light" },
  { key: "dark", label: "Dark" },
  { key: "system", label: "System" },
];

export function AppearanceTab() {
  const theme = loadTheme(useStored(stored.theme));
  return (
    <SettingsSection title="Theme" description="“System” follows whatever your computer is set to.">
      <div className="grid grid-cols-3 gap-3">
        {THEME_OPTIONS.map(({ key, label }) => (
          <button
            key={key}
            type="button"
            aria-pressed={key === theme}
            className="choice-card theme-tile"
            onClick={() => setTheme(key)}
          >
            <span className={`${key}-tile`}>
              <i />
              <i />
              <i />
            </span>
            {label}
          </button>
        ))}
      </div>
      <p className="note mt-4">
        To make everything larger, press <Kbd>{MODIFIER}</Kbd> <Kbd>+</Kbd>. For smaller, press{" "}
        <Kbd>{MODIFIER}</Kbd> <Kbd>−</Kbd>.
      </p>
    </SettingsSection>
  );
}
