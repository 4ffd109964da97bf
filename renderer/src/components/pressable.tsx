import type { ComponentProps } from "react";
import type { LinkProps } from "react-router";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { Link } from "./link.tsx";

export type PressableProps = ComponentProps<"button"> & {
  /** Renders a link. `disabled` and `type` are ignored then. */
  href?: PagePath;
};

/** The base of every control in the kit: a link if it has an `href`, otherwise a button. */
export function Pressable({ href, type = "button", disabled, ...props }: PressableProps) {
  if (href === undefined) {
    // React doesn't write `autoFocus` to the DOM, but a layer looks for the attribute when it opens.
    return (
      <button type={type} disabled={disabled} data-autofocus={props.autoFocus || undefined} {...props} />
    );
  }
  return <Link to={href} {...(props as Omit<LinkProps, "to">)} />;
}
