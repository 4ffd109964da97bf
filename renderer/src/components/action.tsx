import clsx from "clsx";
import { Pressable, type PressableProps } from "./pressable.tsx";
import { Spinner } from "./spinner.tsx";

interface ActionProps extends PressableProps {
  /** "destructive" is for confirmation dialogs only. */
  kind?: "primary" | "secondary" | "quiet" | "destructive";
  /** A smaller button for rows, side cards and headers. */
  compact?: boolean;
  /** The label while the button's action runs. The button ignores presses during that time. */
  busy?: string | false;
}

/** The button of every screen. Icons are children before or after the label. */
export function Action({ kind = "primary", compact, busy, className, children, ...props }: ActionProps) {
  const look = clsx("action", kind, compact && "compact", className);
  if (!busy) {
    return (
      <Pressable className={look} {...props}>
        {children}
      </Pressable>
    );
  }
  return (
    <Pressable {...props} className={look} aria-busy onClick={(press) => press.preventDefault()}>
      <span aria-hidden>{children}</span>
      <span>
        <Spinner size={18} />
        {busy}
      </span>
    </Pressable>
  );
}
