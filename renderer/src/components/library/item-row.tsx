import { Check } from "lucide-react";
import type { ReactNode } from "react";
import { Skeleton } from "~/components/skeleton.tsx";
import { TitleOverNote } from "~/components/title-over-note.tsx";

interface ItemRowProps {
  title: string;
  isFinished: boolean;
  isOpen: boolean;
  onOpen: () => void;
  /** A line below the title. */
  children?: ReactNode;
}

/** A note or video in the list beside the sheet. */
export const ItemRow = ({ title, isFinished, isOpen, onOpen, children }: ItemRowProps) => (
  <button type="button" aria-current={isOpen || undefined} className="item-row" onClick={onOpen}>
    <span className="finished-mark" data-on={isFinished || undefined}>
      {isFinished && <Check size={14} aria-label="Finished" />}
    </span>
    <TitleOverNote title={title} note={children} />
  </button>
);

export const ItemSkeletons = ({ rows }: { rows: number }) => (
  <div role="status" aria-label="Loading" className="mt-5 grid gap-6 px-3">
    {Array.from({ length: rows }, (_, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the rows are identical and never move
      <span key={place} className="grid gap-2.5 pl-8">
        <Skeleton className="w-4/5" />
        <Skeleton className="w-2/5" />
      </span>
    ))}
  </div>
);
