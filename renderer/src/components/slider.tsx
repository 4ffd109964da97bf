import type { CSSProperties } from "react";

interface SliderProps {
  label: string;
  value: number;
  min: number;
  max: number;
  step: number;
  /** The value as text, for the label and screen readers. */
  valueText: string;
  onChange: (value: number) => void;
}

export function Slider({ label, value, min, max, step, valueText, onChange }: SliderProps) {
  const filled = { "--filled": (value - min) / (max - min) } as CSSProperties;
  return (
    <label className="slider">
      <span className="flex items-baseline justify-between gap-3">
        {label}
        <span aria-hidden className="lead tabular-nums">
          {valueText}
        </span>
      </span>
      <input
        type="range"
        aria-label={label}
        aria-valuetext={valueText}
        value={value}
        min={min}
        max={max}
        step={step}
        style={filled}
        onChange={(event) => onChange(event.target.valueAsNumber)}
      />
    </label>
  );
}
