import { EXAM_BODIES, MODE_COPY } from "~/lib/practice/setup/builder-options.ts";
import {
  type BuilderMode,
  newDraft,
  sessionOf,
  type TestDraft,
  totalsOf,
  withExamBody,
  withMode,
  withoutSubject,
  withSubject,
} from "~/lib/practice/setup/test-draft.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { choiceList } from "../../../../shared/components/ui/choice-list.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { subjectTile } from "../../../../shared/components/ui/subject-tile.ts";
import { startTest } from "../../../../shared/services/start-test.ts";
import {
  type AvailableQuestions,
  limitToAvailable,
  paperYearsOf,
  withNewestYear,
  withWholePaper,
} from "./available-questions.ts";
import { loadBundleFacts } from "./bundle-facts.ts";
import { preferenceRow } from "./preference-row.ts";

const MODES: [BuilderMode, string][] = [
  ["practice", "Practice"],
  ["exam", "Exam"],
  ["paper", "Paper"],
];

/** The form in which students configure a test. */
export function testBuilder(subjects: string[]) {
  const available: AvailableQuestions = {};
  let draft = newDraft();

  const modes = el("div", { className: "segmented" });
  const about = el("p", { className: "note" });
  const paper = el("section", { className: "line section" });
  const tiles = el("div", { className: "tiles" });
  const preferences = el("div", { className: "rows" });
  const corrections = el("input", { type: "checkbox", role: "switch" });
  const totals = el("p", { className: "grow" });
  const bodies = EXAM_BODIES.map(({ id, label }) => [id, label] as const);
  const examBody = choiceList("Exam Body", "exam", bodies, draft.examBody, (body) =>
    change(withExamBody(draft, body)),
  );
  corrections.onchange = () => change({ ...draft, instantCorrections: corrections.checked });
  change(draft);

  return el(
    "div",
    {},
    el("h1", { className: "headline" }, "New Practice Session"),
    el("p", { className: "quiet" }, "Configure your test parameters to simulate the exam."),
    el("div", { className: "line mode" }, modes, about),
    paper,
    el(
      "div",
      { className: "line section" },
      el("h2", { className: "lead grow" }, "Select Subjects"),
      examBody,
    ),
    tiles,
    el("h2", { className: "lead section" }, "Test Preferences"),
    el("p", { className: "note" }, "Set questions, year, and time per selected subject."),
    preferences,
    el(
      "label",
      { className: "line corrections" },
      el(
        "span",
        { className: "grow" },
        el("b", { className: "strong" }, "Instant Corrections"),
        el("span", { className: "note" }, "View answers immediately after selection"),
      ),
      corrections,
    ),
    el(
      "footer",
      { className: "line total" },
      totals,
      el("button", { className: "action primary", onclick: start }, "Start", icon("arrow-right")),
    ),
  );

  function change(next: TestDraft) {
    draft = limitToAvailable(next, available);
    fill(modes, MODES.map(modeButton));
    fill(about, MODE_COPY[draft.mode]);
    paper.hidden = draft.mode !== "paper";
    fill(paper, paperYear());
    fill(tiles, subjects.map(tile));
    const chosen = Object.keys(draft.subjects);
    const rows = chosen.map((name) =>
      preferenceRow(draft, name, available[name], change, () => toggle(name)),
    );
    fill(
      preferences,
      rows.length > 0 ? rows : el("p", { className: "quiet" }, "Select subjects above to configure."),
    );
    corrections.checked = draft.instantCorrections;
    const { questions, minutes } = totalsOf(draft);
    fill(
      totals,
      el("span", { className: "note" }, "Total Load"),
      el("b", { className: "lead" }, `${questions} Questions`),
      el("span", { className: "quiet" }, `${minutes} Mins`),
    );
  }

  function modeButton([mode, label]: [BuilderMode, string]) {
    const choose = () => change(withNewestPaper(withMode(draft, mode)));
    return el("button", { name: mode, ariaPressed: String(draft.mode === mode), onclick: choose }, label);
  }

  function paperYear() {
    const years = paperYearsOf(draft, available).map((year) => [year, year] as const);
    const none = Object.keys(draft.subjects).length > 0 ? "No shared years found" : "Select subjects first";
    const choices = years.length > 0 ? years : [["", none] as const];
    return [
      el(
        "div",
        { className: "grow" },
        el("h2", { className: "lead" }, "Sit a full past paper"),
        el(
          "p",
          { className: "note" },
          "Every selected subject uses the same year, official length, and a strict timer.",
        ),
      ),
      choiceList("Paper year", "paper-year", choices, draft.paperYear, (year) =>
        change(withWholePaper(draft, year, available)),
      ),
    ];
  }

  function tile(name: string) {
    const isChosen = name in draft.subjects;
    const className = isChosen ? "option chosen" : "option";
    const properties = { className, name, ariaPressed: String(isChosen), onclick: () => toggle(name) };
    return el("button", properties, subjectTile(name), name);
  }

  /** Selects or removes a subject. Its years follow when its bundle has been read. */
  async function toggle(name: string) {
    if (name in draft.subjects) return change(withNewestPaper(withoutSubject(draft, name)));
    change(withSubject(draft, name));
    available[name] = await loadBundleFacts(name);
    if (name in draft.subjects) change(withNewestPaper(withNewestYear(draft, name, available)));
  }

  function withNewestPaper(changed: TestDraft) {
    if (changed.mode !== "paper") return changed;
    return withWholePaper(changed, paperYearsOf(changed, available)[0] ?? "", available);
  }

  function start() {
    if (Object.keys(draft.subjects).length > 0) void startTest(sessionOf(draft));
    else void say("Please select at least one subject to start a session.");
  }
}
