import clsx from "clsx";
import { Info } from "lucide-react";
import { Tooltip as Primitive } from "radix-ui";
import { type ComponentProps, type FocusEvent, type ReactElement, type ReactNode, useState } from "react";

export const Tooltip = Primitive.Root;
export const TooltipTrigger = Primitive.Trigger;

/** Sets how long the pointer rests on anything inside before its tooltip opens. */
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

/** The usual tooltip around one control. */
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
 * Neither a menu that gives the focus back to its button nor a dialog that opens on its first one opens the tooltip:
 * the next Escape would close that and leave the dialog standing.
 */
function onlyFromTheKeyboard(focus: FocusEvent) {
  const dialog = focus.target.closest("[role=dialog]");
  const isOpening = dialog?.contains(focus.relatedTarget as Node | null) === false;
  if (isOpening || !focus.target.matches(":focus-visible")) focus.preventDefault();
}

/** A sign behind which a few words explain what stands beside it, also for whoever presses it. */
export function InfoTip({ label, children }: { label: string; children: string }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Tooltip open={isOpen} onOpenChange={setOpen}>
      <TooltipTrigger
        aria-label={label}
        className="icon-button size-8"
        // The tooltip of any other button closes on a press, as something else happens then.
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
