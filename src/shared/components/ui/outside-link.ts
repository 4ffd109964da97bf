import { openOutside } from "~/lib/navigation/open-outside.ts";
import { type Child, el } from "../../../core/element.ts";

/** Opens in the student's own browser. */
export const outsideLink = (href: string, ...children: Child[]) =>
  el(
    "a",
    {
      href,
      className: "link",
      onclick(press) {
        press.preventDefault();
        openOutside(href);
      },
    },
    ...children,
  );
