import clsx from "clsx";
import { Avatar as Primitive } from "radix-ui";
import type { ComponentProps } from "react";

interface AvatarProps extends ComponentProps<typeof Primitive.Root> {
  /** 32, 24 or 40 pixels wide. Class names may override the size. */
  size?: "default" | "sm" | "lg";
}

export function Avatar({ size = "default", className, ...props }: AvatarProps) {
  return <Primitive.Root className={clsx("avatar", size, className)} {...props} />;
}

/** Appears once it has loaded. Until then, and after an error, the fallback is visible. */
export const AvatarImage = (props: ComponentProps<typeof Primitive.Image>) => (
  <Primitive.Image alt="" {...props} />
);

export const AvatarFallback = Primitive.Fallback;
