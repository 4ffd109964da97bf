import { Minus, Plus } from "lucide-react";
import { IconButton } from "~/components/icon-button.tsx";
import { FONT_SIZES, LINE_WIDTHS, type ReaderPrefs } from "~/lib/library/reader-prefs.ts";

export interface DisplayPrefsProps {
  prefs: ReaderPrefs;
  onPrefs: (change: Partial<ReaderPrefs>) => void;
}

/** Settings for text size, width and typeface, which apply to every note. */
export function DisplayPrefs({ prefs: { fontStep, widthStep, serif }, onPrefs }: DisplayPrefsProps) {
  return (
    <>
      <ReaderStepper
        label="Text size"
        value={fontStep}
        highest={FONT_SIZES.length - 1}
        shown={`${FONT_SIZES[fontStep]}px`}
        onChange={(fontStep) => onPrefs({ fontStep })}
      />
      <ReaderStepper
        label="Line width"
        value={widthStep}
        highest={LINE_WIDTHS.length - 1}
        shown={`${LINE_WIDTHS[widthStep]} characters`}
        onChange={(widthStep) => onPrefs({ widthStep })}
      />
      <label className="flex items-center gap-3">
        <input
          type="checkbox"
          className="checkbox"
          checked={serif}
          onChange={(event) => onPrefs({ serif: event.target.checked })}
        />
        Serif type
      </label>
    </>
  );
}

interface ReaderStepperProps {
  label: string;
  value: number;
  highest: number;
  /** The value as text. */
  shown: string;
  onChange: (value: number) => void;
}

function ReaderStepper({ label, value, highest, shown, onChange }: ReaderStepperProps) {
  const name = label.toLowerCase();
  return (
    <fieldset aria-label={label}>
      <p className="mb-1 flex justify-between">
        <span className="label">{label}</span>
        <span role="status" className="note">
          {shown}
        </span>
      </p>
      <div className="-mx-2.5 flex items-center gap-1.5">
        <IconButton
          icon={Minus}
          label={`Decrease ${name}`}
          disabled={value === 0}
          onClick={() => onChange(value - 1)}
        />
        {Array.from({ length: highest + 1 }, (_, step) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the steps never move
          <i key={step} className="scale-step" data-on={step <= value || undefined} />
        ))}
        <IconButton
          icon={Plus}
          label={`Increase ${name}`}
          disabled={value === highest}
          onClick={() => onChange(value + 1)}
        />
      </div>
    </fieldset>
  );
}
