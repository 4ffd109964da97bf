import { type ComponentProps, useId } from "react";

export interface Choice<Id extends string = string> {
  id: Id;
  label: string;
  /** Shown, but not for this student. */
  disabled?: boolean;
}

/** Names that are their own ids. */
export const choicesOf = (names: readonly string[]): Choice[] =>
  names.map((name) => ({ id: name, label: name }));

interface ChoicesProps<Id extends string> {
  items: readonly Choice<Id>[];
  value?: Id;
  onChange?: (id: Id) => void;
  /** What is chosen here, for screen readers. */
  label?: string;
}

/** One choice out of many, wrapping onto further lines. */
export function Chips<Id extends string>({ items, value, onChange, label }: ChoicesProps<Id>) {
  return (
    <div role="radiogroup" aria-label={label} className="chips">
      {items.map((item) => (
        // biome-ignore lint/a11y/useSemanticElements: each chip is a stop of the Tab key, which radios are not
        <button
          key={item.id}
          type="button"
          role="radio"
          aria-checked={item.id === value}
          className="chip"
          onClick={() => onChange?.(item.id)}
        >
          {item.label}
        </button>
      ))}
    </div>
  );
}

/** A choice of its own: any number of them may be on. */
export const ToggleChip = ({ isOn, ...props }: ComponentProps<"button"> & { isOn: boolean }) => (
  <button type="button" aria-pressed={isOn} className="chip" {...props} />
);

interface ChoiceCardProps {
  /** Of the group, whose cards exclude each other. */
  name: string;
  title: string;
  note: string;
  isChosen: boolean;
  onChoose: () => void;
}

/** One choice out of a few that need a note each. */
export const ChoiceCard = ({ name, title, note, isChosen, onChoose }: ChoiceCardProps) => (
  <label className="choice-card">
    <input type="radio" name={name} className="sr-only" checked={isChosen} onChange={onChoose} />
    <span className="strong">{title}</span>
    <span className="note">{note}</span>
  </label>
);

/** One of a few views. The arrow keys choose; the whole group is a single stop of the Tab key. */
export function Segmented<Id extends string>({ items, value, onChange, label }: ChoicesProps<Id>) {
  const group = useId();
  return (
    <div role="radiogroup" aria-label={label} className="segmented">
      {items.map((item) => (
        <label key={item.id}>
          <input
            type="radio"
            name={group}
            checked={item.id === value}
            disabled={item.disabled}
            onChange={() => onChange?.(item.id)}
            className="sr-only"
          />
          {item.label}
        </label>
      ))}
    </div>
  );
}
