import clsx from "clsx";
import type { ComponentProps } from "react";
import type { Choice } from "./choices.tsx";

// Dialogs listen for Escape on the document. Stops the event, so that Escape closes an open menu but not the dialog.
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
  /** Shown while the value is empty. It can't be chosen. */
  placeholder?: string;
}

/** A choice from a menu. It needs a `Field` around it or an `aria-label`. */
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
