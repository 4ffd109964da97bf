import clsx from "clsx";
import { Info } from "lucide-react";
import { Tooltip as Primitive } from "radix-ui";
import { type ComponentProps, type FocusEvent, type ReactElement, type ReactNode, useState } from "react";

export const Tooltip = Primitive.Root;
export const TooltipTrigger = Primitive.Trigger;

/** Sets the delay before tooltips inside it open. */
export function TooltipProvider({ delayDuration = 0, ...props }: ComponentProps<typeof Primitive.Provider>) {
  return <Primitive.Provider delayDuration={delayDuration} {...props} />;
}

export function TooltipContent({
  sideOffset = 0,
  className,
  children,
  ...props
}: ComponentProps<typeof Primitive.Content>) {
  return (
    <Primitive.Portal>
      <Primitive.Content
        sideOffset={sideOffset}
        collisionPadding={8}
        className={clsx("tooltip", className)}
        {...props}
      >
        {children}
        <Primitive.Arrow aria-hidden className="fill-foreground" />
      </Primitive.Content>
    </Primitive.Portal>
  );
}

interface HintProps {
  text: ReactNode;
  side?: "top" | "right" | "bottom" | "left";
  children: ReactElement;
}

/** A tooltip for one control. */
export function Hint({ text, side, children }: HintProps) {
  return (
    <Tooltip>
      <TooltipTrigger asChild onFocus={onlyFromTheKeyboard}>
        {children}
      </TooltipTrigger>
      <TooltipContent side={side}>{text}</TooltipContent>
    </Tooltip>
  );
}

/**
 * Opens the tooltip only for keyboard focus. Menus and dialogs also move the focus by script; a tooltip opened that
 * way would take the next Escape, and the dialog would stay open.
 */
function onlyFromTheKeyboard(focus: FocusEvent) {
  const dialog = focus.target.closest("[role=dialog]");
  const isOpening = dialog?.contains(focus.relatedTarget as Node | null) === false;
  if (isOpening || !focus.target.matches(":focus-visible")) focus.preventDefault();
}

/** An icon with an explanation in its tooltip, which also opens on a click. */
export function InfoTip({ label, children }: { label: string; children: string }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Tooltip open={isOpen} onOpenChange={setOpen}>
      <TooltipTrigger
        aria-label={label}
        className="icon-button size-8"
        // Prevents the default, because tooltips normally close when their button is pressed.
        onPointerDown={(press) => press.preventDefault()}
        onClick={(press) => {
          press.preventDefault();
          setOpen(true);
        }}
      >
        <Info size={18} />
      </TooltipTrigger>
      <TooltipContent>{children}</TooltipContent>
    </Tooltip>
  );
}
