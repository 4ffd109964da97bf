import { messageOf } from "#common/failure.ts";
import { unitLabel } from "~/lib/library/library-progress.ts";
import { stored } from "~/lib/storage/stored.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { pageSubject } from "../page-subject.ts";
import { unitView } from "./unit-view.ts";

interface Unit {
  id: string;
  label: string;
  lessons: number;
  colour: string;
}

const UNIT_COLORS = ["#2563eb", "#c2570c", "#7c3aed", "#0b7a5f", "#d1344b", "#a16207", "#0f766e", "#4f46e5"];

const subject = pageSubject();
const finished = stored.finishedReadings(subject);
let units: Unit[] = [];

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
const unit = unitView(subject, finished);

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
void init();

async function init() {
  try {
    await db.init();
    // Items without a unit can't be queried.
    const known = db.getLibraryUnits(subject).filter(({ unit_id }) => unit_id);
    units = known.map(({ unit_id, lesson_count }, place) => ({
      id: String(unit_id),
      label: unitLabel(String(unit_id)),
      lessons: lesson_count,
      colour: UNIT_COLORS[place % UNIT_COLORS.length] ?? "",
    }));
  } catch (failure) {
    console.warn("Library load failed:", messageOf(failure));
  }
  renderTopicGrid();
}

function renderTopicGrid() {
  if (units.length === 0) {
    const text = "No library content available.\nComplete setup to download content.";
    return fill(grid, el("p", { className: "quiet nothing" }, text));
  }
  const total = units.reduce((sum, { lessons }) => sum + lessons, 0);
  unitCount.textContent = `${units.length} Units`;
  doneCount.textContent = `${finished.read().length} / ${total} Complete`;
  const wanted = search.value.trim().toLowerCase();
  const found = units.filter(({ label }) => label.toLowerCase().includes(wanted));
  fill(
    grid,
    found.map(unitCard),
    found.length === 0 &&
      el("p", { className: "quiet nothing" }, `No topic matches “${search.value.trim()}”.`),
  );
}

const unitCard = ({ id, label, lessons, colour }: Unit) =>
  el(
    "button",
    { className: "subject unit", style: { "--subject": colour }, onclick: () => openUnit(id, label) },
    el("span", { className: "subject-tile" }, icon("book-open")),
    el(
      "span",
      { className: "grow" },
      el("b", { className: `lead ${titleFace(label)}` }, label),
      el("span", { className: "note" }, subject),
    ),
    el("span", { className: "pill" }, `${lessons} Lessons`),
  );

function openUnit(id: string, label: string) {
  gridView.hidden = search.hidden = true;
  setTitle(label);
  unit.open(label, lessonsOf(id));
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
