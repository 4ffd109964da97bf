import clsx from "clsx";
import { ArrowLeft, type LucideProps } from "lucide-react";
import type { ComponentType, MouseEvent } from "react";
import { cameFrom } from "~/lib/navigation/came-from.ts";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { Pressable, type PressableProps } from "./pressable.tsx";
import { Spinner } from "./spinner.tsx";
import { Hint } from "./tooltip.tsx";

interface IconButtonProps extends Omit<PressableProps, "children"> {
  icon: ComponentType<LucideProps>;
  /** Its name for screen readers, and its tooltip where there is no `hint`. */
  label: string;
  hint?: string;
  /** Shows that its work runs; until then it takes no further press, but keeps the focus. */
  busy?: boolean;
  /** A drawn circle, for buttons that stand alone on the page. */
  edge?: boolean;
}

export function IconButton({ icon, label, hint = label, busy, edge, className, ...props }: IconButtonProps) {
  const Icon = busy ? Spinner : icon;
  return (
    <Hint text={hint}>
      <Pressable
        aria-label={label}
        className={clsx("icon-button", edge && "edge", className)}
        {...props}
        {...(busy && { "aria-busy": true, onClick: undefined })}
      >
        <Icon size={20} />
      </Pressable>
    </Hint>
  );
}

interface BackButtonProps {
  label?: string;
  href?: PagePath;
  /** Runs instead of leading anywhere. */
  onClick?: () => void;
}

/** With neither a path nor an action of its own, one step back in the window's history. */
export function BackButton({ label = "Back", href, onClick }: BackButtonProps) {
  const navigate = useNavigate();
  const stepBack = () => navigate(-1);

  /** Whoever came from there finds the page as they left it: scrolled as far, and with the same choices. */
  function stepBackTo(event: MouseEvent) {
    if (!href || !cameFrom(href)) return;
    event.preventDefault();
    stepBack();
  }
  return (
    <Pressable
      aria-label={label}
      className="icon-button edge"
      {...(href && !onClick ? { href, onClick: stepBackTo } : { onClick: onClick ?? stepBack })}
    >
      <ArrowLeft size={20} />
    </Pressable>
  );
}
