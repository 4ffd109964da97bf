import clsx from "clsx";
import { Pressable, type PressableProps } from "./pressable.tsx";
import { Spinner } from "./spinner.tsx";

interface ActionProps extends PressableProps {
  /** "destructive" only inside a confirmation. */
  kind?: "primary" | "secondary" | "quiet" | "destructive";
  /** For rows, side cards and headers. */
  compact?: boolean;
  /** What the button says while its work runs; until then it takes no further press. */
  busy?: string | false;
}

/** The button of every screen. Icons stand among its children, before or after the words. */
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
