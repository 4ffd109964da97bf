import clsx from "clsx";
import type { ComponentProps, ReactNode } from "react";
import { TitleOverNote } from "./title-over-note.tsx";

interface ToggleProps extends Omit<ComponentProps<"input">, "type" | "onChange" | "checked"> {
  checked: boolean;
  onChange: (checked: boolean) => void;
}

/** A switch that takes effect immediately. Without a visible label it needs an `aria-label`. */
export const Switch = ({ onChange, className, ...props }: ToggleProps) => (
  <input
    type="checkbox"
    // biome-ignore lint/a11y/useAriaPropsForRole: a native checkbox exposes its own state
    role="switch"
    className={clsx("switch", className)}
    onChange={(event) => onChange(event.target.checked)}
    {...props}
  />
);

/** A switch with a label in front of it. Pressing anywhere in the row toggles it. */
export const SwitchRow = ({
  title,
  subtitle,
  ...props
}: Omit<ToggleProps, "title"> & { title: ReactNode; subtitle?: ReactNode }) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the label contains the switch
  <label className="row">
    <TitleOverNote title={title} note={subtitle} />
    <Switch {...props} />
  </label>
);

/** A checkbox followed by its label. */
export const Checkbox = ({ onChange, className, children, ...props }: ToggleProps) => (
  <label className={clsx("flex items-center gap-3", className)}>
    <input
      type="checkbox"
      className="checkbox"
      onChange={(event) => onChange(event.target.checked)}
      {...props}
    />
    {children}
  </label>
);
