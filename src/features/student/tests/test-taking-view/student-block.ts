import { getActiveTestSession } from "~/lib/practice/test-session.ts";
import { el } from "../../../../core/element.ts";
import { shownUser } from "../../../../shared/components/layout/shown-user.ts";

export function studentBlock() {
  const { name, picture } = shownUser();
  const examBody = getActiveTestSession()?.examBody;
  return el(
    "div",
    { className: "line" },
    el(
      "span",
      { className: "avatar" },
      picture ? el("img", { src: picture, alt: "" }) : name.charAt(0).toUpperCase(),
    ),
    el(
      "p",
      { className: "grow" },
      el("b", { className: "strong" }, name),
      el("span", { className: "note" }, examBody ? `${examBody} Session` : "Practice Session"),
    ),
  );
}
