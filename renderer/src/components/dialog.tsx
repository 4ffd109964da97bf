import clsx from "clsx";
import { Dialog as Primitive } from "radix-ui";
import type { ReactNode } from "react";
import { CloseButton, Layer } from "./layer.tsx";

interface DialogProps {
  open: boolean;
  /** Told `false` by the close button, Escape and a press beside the dialog. Without it only the actions lead on. */
  onOpenChange?: (open: boolean) => void;
  title: ReactNode;
  description?: ReactNode;
  /** For reading rather than for a question. */
  wide?: boolean;
  /** The actions, equally wide; the safe or expected one with `autoFocus`. */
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
  /** Beside the title: the way to the next thing to read. */
  actions: ReactNode;
  /** What is read now; another one begins at its top. */
  id: string;
  children: ReactNode;
}

/** For reading one thing after another: the head stays while the content scrolls. */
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
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: without a mouse it can only be scrolled from within */}
      <div key={id} tabIndex={0}>
        {children}
      </div>
    </Layer>
  );
}
