import { DEFAULT_LOOK, SUBJECTS } from "#common/subjects.ts";
import { el, icon } from "../../../core/element.ts";
import { ICON_NAMES } from "../../../core/icon-names.ts";

/** A subject's icon on a ground of its colour. */
export function subjectTile(name: string) {
  const {
    icon: drawing,
    accent,
    light,
  } = SUBJECTS.find((subject) => subject.name === name)?.look ?? DEFAULT_LOOK;
  const known = ICON_NAMES.find((other) => other === drawing) ?? "book";
  const style = { "--subject": accent, "--subject-light": light };
  return el("span", { className: "subject subject-tile", style }, icon(known));
}
