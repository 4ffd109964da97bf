import clsx from "clsx";
import { X } from "lucide-react";
import { Dialog as Primitive } from "radix-ui";
import type { ReactNode } from "react";
import { Layer } from "./layer.tsx";

interface DialogProps {
  open: boolean;
  /** Told `false` by the close button, Escape and a press beside the dialog. */
  onOpenChange: (open: boolean) => void;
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
      onOpenChange={onOpenChange}
      className={clsx("dialog", wide && "wide", className)}
      {...(!description && { "aria-describedby": undefined })}
    >
      <Primitive.Title className="lead pr-8">{title}</Primitive.Title>
      {description && <Primitive.Description className="mt-1">{description}</Primitive.Description>}
      {children && <div className="mt-4">{children}</div>}
      {footer && <div className="dialog-actions">{footer}</div>}
      <Primitive.Close aria-label="Close" className="icon-button absolute top-3 right-3">
        <X size={20} />
      </Primitive.Close>
    </Layer>
  );
}
