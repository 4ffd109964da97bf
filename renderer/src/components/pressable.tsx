import type { ComponentProps } from "react";
import type { LinkProps } from "react-router";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { Link } from "./link.tsx";

export type PressableProps = ComponentProps<"button"> & {
  /** A link instead of a button, for which `disabled` and `type` mean nothing. */
  href?: PagePath;
};

/** What every control of the kit is underneath: a link when it leads somewhere, else a button. */
export function Pressable({ href, type = "button", disabled, ...props }: PressableProps) {
  if (href === undefined) {
    // React leaves no trace of `autoFocus` in the page, where a layer that opens looks for it.
    return (
      <button type={type} disabled={disabled} data-autofocus={props.autoFocus || undefined} {...props} />
    );
  }
  return <Link to={href} {...(props as Omit<LinkProps, "to">)} />;
}
