import clsx from "clsx";
import type { ReactNode } from "react";

interface TitleOverNoteProps {
  title: ReactNode;
  note?: ReactNode;
}

/** A row's title with a note below it. */
export const TitleOverNote = ({ title, note }: TitleOverNoteProps) => (
  <span className="min-w-0 flex-1">
    <span className="strong block">{title}</span>
    {note && <span className="note block">{note}</span>}
  </span>
);

/** A card's heading with a note below it, for cards with other content beside the text. */
export const HeadingOverNote = ({ title, note, className }: TitleOverNoteProps & { className?: string }) => (
  <div className={clsx("min-w-0 flex-1", className)}>
    <h2 className="lead">{title}</h2>
    <p className="note">{note}</p>
  </div>
);
