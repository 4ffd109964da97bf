import { type ComponentProps, useId } from "react";

export interface Choice<Id extends string = string> {
  id: Id;
  label: string;
  /** Visible, but not available to this student. */
  disabled?: boolean;
}

/** Makes choices from names that are also the ids. */
export const choicesOf = (names: readonly string[]): Choice[] =>
  names.map((name) => ({ id: name, label: name }));

interface ChoicesProps<Id extends string> {
  items: readonly Choice<Id>[];
  value?: Id;
  onChange?: (id: Id) => void;
  /** The group's accessible name. */
  label?: string;
}

/** A single choice out of many, wrapping onto several lines. */
export function Chips<Id extends string>({ items, value, onChange, label }: ChoicesProps<Id>) {
  return (
    <div role="radiogroup" aria-label={label} className="chips">
      {items.map((item) => (
        // biome-ignore lint/a11y/useSemanticElements: each chip is a tab stop, unlike the radio buttons of a group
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

/** An independent chip: any number of them can be on. */
export const ToggleChip = ({ isOn, ...props }: ComponentProps<"button"> & { isOn: boolean }) => (
  <button type="button" aria-pressed={isOn} className="chip" {...props} />
);

interface ChoiceCardProps {
  /** The group's name. Only one card per group can be chosen. */
  name: string;
  title: string;
  note: string;
  isChosen: boolean;
  onChoose: () => void;
}

/** A radio button as a card with a title and a note. */
export const ChoiceCard = ({ name, title, note, isChosen, onChoose }: ChoiceCardProps) => (
  <label className="choice-card">
    <input type="radio" name={name} className="sr-only" checked={isChosen} onChange={onChoose} />
    <span className="strong">{title}</span>
    <span className="note">{note}</span>
  </label>
);

/** A choice between a few views. Arrow keys change it, and the group is a single tab stop. */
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
