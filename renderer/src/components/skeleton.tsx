import clsx from "clsx";

/** A grey placeholder for loading content. Set a width and, unless it stands for text, a height. */
export const Skeleton = ({ className }: { className?: string }) => (
  <i className={clsx("skeleton", className)} />
);
