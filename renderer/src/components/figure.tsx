import type { ReactNode } from "react";

interface FigureProps {
  name: string;
  /** The number, optionally after an icon. */
  children: ReactNode;
}

/** A number with its label, for use inside a `dl`. */
export const Figure = ({ name, children }: FigureProps) => (
  <div className="flex flex-col-reverse">
    <dt className="note">{name}</dt>
    <dd className="figure flex items-center gap-2 text-[1.75rem]/8">{children}</dd>
  </div>
);
