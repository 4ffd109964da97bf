import clsx from "clsx";
import type { ComponentProps } from "react";
import type { Choice } from "./choices.tsx";

// Dialogs listen for Escape on the document; from an open menu it closes the menu only.
window.addEventListener(
  "keydown",
  (press) => {
    if (press.key === "Escape" && press.target instanceof HTMLOptionElement) press.stopPropagation();
  },
  true,
);

interface SelectProps<Id extends string> extends Omit<ComponentProps<"select">, "onChange" | "value"> {
  items: readonly Choice<Id>[];
  value: Id;
  onChange: (id: Id) => void;
  /** Stands there while the value is empty; it can't be chosen. */
  placeholder?: string;
}

/** One choice from a menu. Name it with a `Field` around it or an `aria-label`. */
export function Select<Id extends string>(props: SelectProps<Id>) {
  const { items, onChange, placeholder, className, ...control } = props;
  return (
    <select
      className={clsx("select", className)}
      onChange={(event) => onChange(event.target.value as Id)}
      {...control}
    >
      {placeholder && (
        <option value="" disabled>
          {placeholder}
        </option>
      )}
      {items.map((item) => (
        <option key={item.id} value={item.id}>
          {item.label}
        </option>
      ))}
    </select>
  );
}
