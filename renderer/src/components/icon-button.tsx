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
  /** The accessible name, also shown as the tooltip unless there is a `hint`. */
  label: string;
  hint?: string;
  /** Shows that the button's action is running. The button ignores presses during that time but keeps the focus. */
  busy?: boolean;
  /** Draws a circle around the icon, for a button that stands alone on the page. */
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
  /** Called instead of navigating. */
  onClick?: () => void;
}

/** A back button. Without a path or an action it goes one step back in the history. */
export function BackButton({ label = "Back", href, onClick }: BackButtonProps) {
  const navigate = useNavigate();
  const stepBack = () => navigate(-1);

  /**
   * If the student came from the target page, goes back in the history instead, which restores that page's scroll
   * position and choices.
   */
  function stepBackTo(event: MouseEvent) {
    if (!href || !cameFrom(href)) return;
    event.preventDefault();
    stepBack();
  }
  return (
    <IconButton
      edge
      icon={ArrowLeft}
      label={label}
      {...(href && !onClick ? { href, onClick: stepBackTo } : { onClick: onClick ?? stepBack })}
    />
  );
}
