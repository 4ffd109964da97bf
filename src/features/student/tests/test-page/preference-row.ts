import { TIME_OPTIONS } from "~/lib/practice/setup/builder-options.ts";
import { officialLength, type TestDraft, withChoice } from "~/lib/practice/setup/test-draft.ts";
import type { SubjectChoice } from "~/lib/practice/test-session.ts";
import { el, icon } from "../../../../core/element.ts";
import { choiceList } from "../../../../shared/components/ui/choice-list.ts";
import { subjectTile } from "../../../../shared/components/ui/subject-tile.ts";
import { countsToChoose, yearLabel } from "./available-questions.ts";
import type { BundleFacts } from "./bundle-facts.ts";

/** The settings of a chosen subject. `facts` is undefined until its bundle has been read. */
export function preferenceRow(
  draft: TestDraft,
  name: string,
  facts: BundleFacts | undefined,
  change: (draft: TestDraft) => void,
  remove: () => void,
) {
  const choice = draft.subjects[name] as SubjectChoice;
  const usual = Number(officialLength(name).time);
  const years = ["Random", ...(facts?.years ?? [])];
  const times = TIME_OPTIONS.map(
    (time) => [String(time), `${time} min${time === usual ? " ★" : ""}`] as const,
  );
  return el(
    "section",
    { ariaLabel: name },
    subjectTile(name),
    el("b", { className: "strong grow" }, name),
    list(
      "year",
      "Year",
      years.map((year) => [year, yearLabel(year)]),
    ),
    list("qs", "Questions", countsToChoose(choice, facts)),
    list("time", "Time (mins)", times),
    el("button", { className: "icon-button", title: "Remove", onclick: remove }, icon("x")),
  );

  function list(field: keyof SubjectChoice, label: string, choices: (readonly [string, string])[]) {
    return choiceList(label, `${field} ${name}`, choices, choice[field], (value) =>
      change(withChoice(draft, name, { [field]: value })),
    );
  }
}
