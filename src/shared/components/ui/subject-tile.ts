import type { SubjectLook } from "#common/subjects.ts";
import { testSubjectMeta } from "~/lib/subjects/subject-look.ts";
import { el, icon } from "../../../core/element.ts";
import { iconNamed } from "../../../core/icon-names.ts";
import { subjectIcon } from "../../../core/subjects.ts";

/** A subject's icon on a background in the subject's colour. */
export function subjectTile(name: string, look = lookOf(name)) {
  const style = { "--subject": look.accent, "--subject-light": look.light };
  return el("span", { className: "subject subject-tile", style }, icon(iconNamed(look.icon, "book")));
}

const lookOf = (name: string): SubjectLook => ({ ...testSubjectMeta(name), icon: subjectIcon(name) });
