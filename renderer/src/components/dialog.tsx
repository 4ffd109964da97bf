import clsx from "clsx";
import { Dialog as Primitive } from "radix-ui";
import type { ReactNode } from "react";
import { CloseButton, Layer } from "./layer.tsx";

interface DialogProps {
  open: boolean;
  /**
   * Called with `false` by the close button, Escape and a press outside. Without it only the actions close the
   * dialog.
   */
  onOpenChange?: (open: boolean) => void;
  title: ReactNode;
  description?: ReactNode;
  /** A wider dialog, for long texts. */
  wide?: boolean;
  /** The action buttons, in equal widths. The safe or expected one has `autoFocus`. */
  footer?: ReactNode;
  className?: string;
  children?: ReactNode;
}

export function Dialog(props: DialogProps) {
  const { open, onOpenChange, title, description, wide, footer, className, children } = props;
  return (
    <Layer
      open={open}
      onOpenChange={onOpenChange ?? (() => {})}
      className={clsx("dialog", wide && "wide", className)}
      {...(!description && { "aria-describedby": undefined })}
    >
      <Primitive.Title className="lead pr-8">{title}</Primitive.Title>
      {description && <Primitive.Description className="mt-1">{description}</Primitive.Description>}
      {children && <div className="mt-4">{children}</div>}
      {footer && <div className="dialog-actions">{footer}</div>}
      {onOpenChange && <CloseButton className="absolute top-3 right-3" />}
    </Layer>
  );
}

interface ReadingDialogProps extends Pick<DialogProps, "open" | "title" | "description"> {
  onOpenChange: (open: boolean) => void;
  /** Controls beside the title, such as the button to the next item. */
  actions: ReactNode;
  /** The item's id. A new id scrolls the dialog back to the top. */
  id: string;
  children: ReactNode;
}

/** A dialog for reading several items in turn. Its header stays visible while the content scrolls. */
export function ReadingDialog(props: ReadingDialogProps) {
  const { open, onOpenChange, title, description, actions, id, children } = props;
  return (
    <Layer open={open} onOpenChange={onOpenChange} className="dialog wide reading-dialog">
      <header>
        <div className="min-w-0 flex-1">
          <Primitive.Title className="lead">{title}</Primitive.Title>
          <Primitive.Description className="note">{description}</Primitive.Description>
        </div>
        {actions}
        <CloseButton />
      </header>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can only scroll a focused text */}
      <div key={id} tabIndex={0}>
        {children}
      </div>
    </Layer>
  );
}
