import clsx from "clsx";
import { Avatar as Primitive } from "radix-ui";
import type { ComponentProps } from "react";

interface AvatarProps extends ComponentProps<typeof Primitive.Root> {
  /** 32, 24 or 40 pixels across; class names may resize it. */
  size?: "default" | "sm" | "lg";
}

export function Avatar({ size = "default", className, ...props }: AvatarProps) {
  return <Primitive.Root className={clsx("avatar", size, className)} {...props} />;
}

/** Shown once it has loaded; until then, and when it fails, the fallback stands there. */
export const AvatarImage = (props: ComponentProps<typeof Primitive.Image>) => (
  <Primitive.Image alt="" {...props} />
);

export const AvatarFallback = Primitive.Fallback;
