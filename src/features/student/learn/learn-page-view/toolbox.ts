import { subjectMeta } from "~/lib/subjects/subject-look.ts";
import { addressOf } from "../../../../core/address.ts";
import { PracticalsData } from "../../../../core/data/practicals/practicals-data.ts";
import { el, icon } from "../../../../core/element.ts";
import type { PageName } from "../../../../core/pages.ts";
import { subjectTile } from "../../../../shared/components/ui/subject-tile.ts";
import { practiceIn } from "./subject-figures.ts";

const TOOLS: [PageName, string][] = [
  ["syllabus", "Syllabus"],
  ["library", "Library"],
  ["flashcards", "Cards"],
  ["pastPapers", "Past Papers"],
  ["practicals", "Practicals"],
];

export const toolbox = (subjects: string[]) =>
  el(
    "section",
    { className: "section" },
    el(
      "div",
      { className: "line" },
      el("h2", { className: "lead grow" }, "Your Study Toolbox"),
      el("a", { className: "action compact", href: addressOf("setup") }, "Manage Subjects"),
    ),
    el(
      "div",
      { className: "rows toolbox" },
      subjects.map(subjectRow),
      el(
        "a",
        { href: addressOf("setup") },
        el("span", { className: "subject-tile" }, icon("plus")),
        el("b", { className: "strong" }, "Add Subject"),
      ),
    ),
  );

function subjectRow(subject: string) {
  const { total, pct } = practiceIn(subject);
  const look = subjectMeta(subject);
  const tools = TOOLS.filter(
    ([page]) => page !== "practicals" || PracticalsData.PRACTICALS_SUBJECTS.has(subject),
  );
  return el(
    "section",
    { className: "subject", style: { "--subject": look.accent } },
    subjectTile(subject, look),
    el(
      "div",
      { className: "standing" },
      el("h3", { className: "lead" }, subject),
      el("p", { className: "note" }, total > 0 ? `${pct}% accuracy · ${total} questions` : "No practice yet"),
      el("span", { className: "progress" }, el("i", { style: { width: `${pct}%` } })),
    ),
    el(
      "nav",
      { ariaLabel: `${subject} tools` },
      tools.map(([page, label]) => el("a", { className: "chip", href: addressOf(page, { subject }) }, label)),
    ),
  );
}
