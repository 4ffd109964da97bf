import { useState } from "react";
import { Action } from "~/components/action.tsx";

/** The number of rows that a slow computer still draws at once. */
const STEP = 50;

/** Returns the first entries of a long list, and `showMore` if there are others. */
export function useFirstOf<Entry>(list: Entry[]) {
  const [count, setCount] = useState(STEP);
  const showMore = count < list.length ? () => setCount(count + STEP) : undefined;
  return { shown: list.slice(0, count), showMore };
}

export const ShowMore = ({ onClick }: { onClick: () => void }) => (
  <Action kind="secondary" className="w-full" onClick={onClick}>
    Show more
  </Action>
);
