import type { StoredUser } from "#common/api/auth.ts";
import { initialOf, studentName } from "~/lib/account/student.ts";
import { readUserStats } from "~/lib/account/user-stats.ts";
import { getActiveTestSession } from "~/lib/practice/test-session.ts";
import { getUser } from "~/lib/session/session.ts";
import { el } from "../../../../core/element.ts";

export function studentBlock() {
  // Without an account, older versions stored the student's picture with their subjects.
  const record = (getUser() ?? readUserStats()) as StoredUser;
  const isKnown = Object.keys(record).length > 0;
  const name = studentName();
  const picture = record.profilePicture || record.photo;
  const examBody = isKnown && getActiveTestSession()?.examBody;
  return el(
    "div",
    { className: "line" },
    el(
      "span",
      { className: "avatar" },
      picture ? el("img", { src: picture, alt: "" }) : isKnown ? initialOf(name) : "?",
    ),
    el(
      "p",
      { className: "grow" },
      el("b", { className: "strong" }, name),
      el("span", { className: "note" }, examBody ? `${examBody} Session` : "Practice Session"),
    ),
  );
}
