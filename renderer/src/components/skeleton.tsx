import clsx from "clsx";

/** A grey shape of the real content's size: give it a width and, for other things than text, a height. */
export const Skeleton = ({ className }: { className?: string }) => (
  <i className={clsx("skeleton", className)} />
);
