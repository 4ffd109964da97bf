import { openOutside } from "~/lib/navigation/open-outside.ts";
import { type Child, el } from "../../../core/element.ts";

/** A link that opens in the system's browser. */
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
