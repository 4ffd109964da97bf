import clsx from "clsx";
import { Dialog as Primitive } from "radix-ui";
import type { ReactNode } from "react";
import { CloseButton, Layer } from "./layer.tsx";

interface SheetProps {
  open: boolean;
  /** Called with `false` by the close button, Escape and a press outside the sheet. */
  onOpenChange: (open: boolean) => void;
  title: ReactNode;
  /** For screen readers only, unless `showDescription` is set. */
  description?: ReactNode;
  showDescription?: boolean;
  side?: "right" | "left";
  wide?: boolean;
  /** Stays visible below the scrolling content. */
  footer?: ReactNode;
  className?: string;
  children?: ReactNode;
}

/** A panel at the side of the window, or at the bottom of a narrow window. */
export function Sheet(props: SheetProps) {
  const { open, onOpenChange, title, side = "right", wide, footer, className, children } = props;
  const description = props.description ?? (typeof title === "string" ? title : "Panel");
  return (
    <Layer open={open} onOpenChange={onOpenChange} className={clsx("sheet", side, wide && "wide", className)}>
      <i className="grab-bar" />
      <header className="flex items-start justify-between gap-3 py-2.5 pr-3.5 pl-5.5">
        <div className="min-w-0 py-2.25">
          <Primitive.Title className="lead">{title}</Primitive.Title>
          <Primitive.Description className={props.showDescription && props.description ? "note" : "sr-only"}>
            {description}
          </Primitive.Description>
        </div>
        <CloseButton />
      </header>
      <div className="flex-1 overflow-auto overscroll-contain px-5.5 pb-5.5">{children}</div>
      {footer && <footer className="border-t px-5.5 py-4">{footer}</footer>}
    </Layer>
  );
}
