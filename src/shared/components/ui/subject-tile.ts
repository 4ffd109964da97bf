import { DEFAULT_LOOK, SUBJECTS } from "#common/subjects.ts";
import { el, icon } from "../../../core/element.ts";
import { subjectIcon } from "../../../core/subjects.ts";

/** A subject's icon on a ground of its colour. */
export function subjectTile(name: string) {
  const { accent, light } = SUBJECTS.find((subject) => subject.name === name)?.look ?? DEFAULT_LOOK;
  const style = { "--subject": accent, "--subject-light": light };
  return el("span", { className: "subject subject-tile", style }, icon(subjectIcon(name)));
}
