import { messageOf } from "#common/failure.ts";
import { unitLabel } from "~/lib/library/library-progress.ts";
import { stored } from "~/lib/storage/stored.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { publish } from "../../../../core/publish.ts";
import { pageSubject } from "../page-subject.ts";
import { _checkQuiz } from "./quiz-form.ts";
import { type OpenUnit, unitView } from "./unit-view.ts";

type Unit = ReturnType<typeof db.getLibraryUnits>[number];

interface LibraryState extends OpenUnit {
  units: Unit[];
}

const UNIT_COLORS = ["#2563eb", "#c2570c", "#7c3aed", "#0b7a5f", "#d1344b", "#a16207", "#0f766e", "#4f46e5"];

const subject = pageSubject();
const finished = stored.finishedReadings(subject);
const state: LibraryState = { subject, units: [], currentUnit: null, lessons: [], currentLesson: 0 };

const title = el("h1", { className: "title grow" });
const search = el("input", {
  type: "search",
  className: "input",
  placeholder: "Search topics...",
  ariaLabel: "Search topics",
  oninput: renderTopicGrid,
});
const back = el(
  "a",
  { className: "link back", href: addressOf("learn"), onclick: leaveUnit },
  icon("chevron-left"),
  "Learn",
);
const unitCount = el("b", {}, "— Units");
const doneCount = el("b", {}, "0 / 0 Complete");
const grid = el("div", { className: "units" });
const gridView = el(
  "section",
  {},
  el(
    "header",
    { className: "line browse" },
    el(
      "div",
      { className: "grow" },
      el("h2", { className: "headline" }, "Browse Topics"),
      el("p", { className: "quiet" }, "Select a topic to start learning."),
    ),
    el("p", { className: "label counters" }, unitCount, doneCount),
  ),
  grid,
);
const unit = unitView(state, finished);

show(
  el(
    "main",
    { className: "page" },
    el("header", { className: "bar" }, back, title, search),
    gridView,
    unit.element,
  ),
);
showGrid();
publish({
  App: Object.assign(state, { init, renderTopicGrid, openUnit, _checkQuiz, ...unit.operations }),
});
void init();

async function init() {
  try {
    await db.init();
    // Items without a unit can't be queried.
    state.units = db.getLibraryUnits(subject).filter(({ unit_id }) => unit_id);
  } catch (failure) {
    console.warn("Library load failed:", messageOf(failure));
  }
  renderTopicGrid();
}

function renderTopicGrid() {
  const { units } = state;
  if (units.length === 0) {
    const text = "No library content available.\nComplete setup to download content.";
    return fill(grid, el("p", { className: "quiet nothing" }, text));
  }
  const total = units.reduce((sum, { lesson_count }) => sum + lesson_count, 0);
  unitCount.textContent = `${units.length} Units`;
  doneCount.textContent = `${finished.read().length} / ${total} Complete`;
  const wanted = search.value.trim().toLowerCase();
  const found = units.filter((unit) => labelOf(unit).toLowerCase().includes(wanted));
  fill(
    grid,
    found.map(unitCard),
    found.length === 0 &&
      el("p", { className: "quiet nothing" }, `No topic matches “${search.value.trim()}”.`),
  );
}

const labelOf = ({ unit_id }: Unit) => unitLabel(String(unit_id));

function unitCard(unit: Unit) {
  const label = labelOf(unit);
  const colour = UNIT_COLORS[state.units.indexOf(unit) % UNIT_COLORS.length] ?? "";
  return el(
    "button",
    {
      className: "subject unit",
      style: { "--subject": colour },
      onclick: () => openUnit(String(unit.unit_id), label, colour),
    },
    el("span", { className: "subject-tile" }, icon("book-open")),
    el(
      "span",
      { className: "grow" },
      el("b", { className: `lead ${titleFace(label)}` }, label),
      el("span", { className: "note" }, subject),
    ),
    el("span", { className: "pill" }, `${unit.lesson_count} Lessons`),
  );
}

function openUnit(id: string, label: string, colour: string) {
  Object.assign(state, { currentUnit: { id, label, colour }, lessons: lessonsOf(id), currentLesson: 0 });
  gridView.hidden = search.hidden = true;
  setTitle(label);
  unit.open();
}

function lessonsOf(unitId: string) {
  try {
    return db.getLibraryUnit(subject, unitId);
  } catch {
    return [];
  }
}

/** If a unit is open, the back link returns to the list of units. */
function leaveUnit(press: MouseEvent) {
  if (unit.element.hidden) return;
  press.preventDefault();
  showGrid();
  renderTopicGrid();
}

function showGrid() {
  unit.element.hidden = true;
  gridView.hidden = search.hidden = false;
  setTitle(`${subject} Library`);
}

function setTitle(text: string) {
  title.textContent = text;
  title.className = `title grow ${titleFace(text)}`;
}
