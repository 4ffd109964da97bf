/*
 * Runs the study plan page, which builds its elements once on import and then updates them in
 * place. `settings` holds the student's current choices. Clicks on a template, a goal or a day go
 * through `change`, which replaces `settings` and calls `draw` to bring the buttons, texts and
 * figures in line with it. Nothing is stored until `save` is pressed.
 */
import type { DayKey } from "#common/calendar-days.ts";
import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import {
  DAILY_GOALS,
  loadStudyPlan,
  PLAN_TEMPLATES,
  saveStudyPlan,
  WEEK_DAYS,
  weeklyFocus,
  withDayToggled,
} from "~/lib/plan/study-routine.ts";
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, show } from "../../../../core/element.ts";
import { publish } from "../../../../core/publish.ts";
import { figures } from "../../../../shared/components/ui/figures.ts";
import { backTo, pageHead } from "../../../../shared/components/ui/page-head.ts";

const SAVED_SHOWN_MS = 2600;

const focusSubject = new URLSearchParams(location.search).get("subject");
const subjects = getPlanSubjects();
let settings = loadStudyPlan();
/**
 * The timer that will empty the "saved" message, kept so that another save can cancel it.
 */
let hiding: ReturnType<typeof setTimeout> | undefined;

/**
 * These buttons, like `goals` and `days` below, are in the order of the list they are mapped from.
 * `draw` pairs button and entry by index, so neither may be sorted or filtered alone.
 */
const templates = PLAN_TEMPLATES.map(({ id, title, hours }) =>
  el(
    "button",
    { className: "option", onclick: () => selectTemplate(id) },
    el("b", { className: "strong grow" }, title),
    el("span", { className: "quiet" }, `${hours}h/day`),
  ),
);
const about = el("p", { className: "note" });
const goal = el("b", { className: "figure" });
const goals = DAILY_GOALS.map((hours) =>
  el("button", { className: "chip", onclick: () => setGoal(hours) }, `${hours}h`),
);
/**
 * The initial alone is ambiguous, as "T" and "S" each occur twice, so the full name is given as
 * title and label.
 */
const days = WEEK_DAYS.map(({ key, name }) =>
  el(
    "button",
    {
      className: "lozenge",
      title: name,
      ariaLabel: name,
      onclick: () => toggleDay(key),
    },
    name.charAt(0),
  ),
);
const selected = el("p", { className: "note" });
const focus = el("ul", { className: "rows" });
const summary = el("div");
const saved = el("p", { className: "note", role: "status" });

show(
  el(
    "main",
    { className: "page columns" },
    el(
      "div",
      {},
      pageHead(backTo(addressOf("learn")), "Study Plan", "Build your daily habit"),
      el(
        "section",
        {},
        el("h2", { className: "lead" }, "Study Plan"),
        el("div", { className: "templates" }, templates),
        about,
      ),
      el(
        "section",
        { className: "section" },
        el("h2", { className: "lead" }, "Daily Study Goal"),
        el(
          "div",
          { className: "line goal" },
          el("p", { className: "grow quiet" }, goal, " hours / day"),
          el("div", { className: "line chips" }, goals),
        ),
      ),
      el(
        "section",
        { className: "section" },
        el("h2", { className: "lead" }, "Study Days"),
        el("div", { className: "days" }, days),
        selected,
      ),
    ),
    el(
      "aside",
      { className: "side" },
      el("section", {}, el("h2", { className: "lead" }, "This Week's Focus"), focus),
      el(
        "section",
        {},
        summary,
        el("button", { className: "action primary", onclick: save }, "Save Study Plan"),
        saved,
      ),
    ),
  ),
);
// The elements above are created without any state, so this first call shows the loaded plan. It
// has to follow them and `settings`, because `draw` uses them all.
draw();
publish({ StudyPlan: { selectTemplate, setGoal, toggleDay, save } });

function selectTemplate(template: string) {
  const goalHours = PLAN_TEMPLATES.find(({ id }) => id === template)?.hours;
  // An unknown id changes nothing. A known one sets template and goal together, so both are drawn
  // at once.
  if (goalHours) change({ template, goalHours });
}

function setGoal(goalHours: number) {
  change({ goalHours });
}

function toggleDay(key: DayKey) {
  change({ activeDays: withDayToggled(settings.activeDays, key) });
}

function change(fields: Partial<typeof settings>) {
  // Makes a new object in which only the given fields differ, so `setGoal` keeps the template and
  // the days.
  settings = { ...settings, ...fields };
  draw();
}

function draw() {
  const { template, goalHours, activeDays } = settings;
  for (const [place, { id }] of PLAN_TEMPLATES.entries()) {
    templates[place]?.classList.toggle("chosen", id === template);
    press(templates[place], id === template);
  }
  // A template that isn't in the list gets the balanced description, though no template button is
  // pressed. The empty object keeps the destructuring from throwing if that is missing too.
  const { description } =
    PLAN_TEMPLATES.find(({ id }) => id === template) ??
    PLAN_TEMPLATES.find(({ id }) => id === "balanced") ??
    {};
  fill(about, description);
  fill(goal, goalHours);
  // A stored goal that is not on offer, such as 1.1, leaves all these buttons unpressed but is
  // still shown as the figure.
  for (const [place, hours] of DAILY_GOALS.entries()) press(goals[place], hours === goalHours);
  for (const [place, { key }] of WEEK_DAYS.entries()) {
    days[place]?.classList.toggle("chosen", activeDays.includes(key));
    press(days[place], activeDays.includes(key));
  }
  fill(selected, `${counted(activeDays.length, "day")} selected`);
  drawFocus();
  // A month counts as four weeks: 5 days of 2h give 10h per week and 40h per month.
  const weekly = activeDays.length * goalHours;
  fill(
    summary,
    figures(
      ["Per week", inHours(weekly)],
      ["Per month", inHours(4 * weekly)],
      ["Study days", activeDays.length],
    ),
  );
}

function press(button: HTMLButtonElement | undefined, isPressed: boolean) {
  // Written as "false" rather than removed, so that assistive technology still announces a toggle
  // button.
  if (button) button.ariaPressed = String(isPressed);
}

function drawFocus() {
  // A subject named in the address is enough to show the list, even if the plan has no subjects.
  if (subjects.length === 0 && !focusSubject) {
    return fill(
      focus,
      el(
        "li",
        { className: "note" },
        "Download a few subjects in Subject Manager and we'll spread them across your study days automatically.",
      ),
    );
  }
  const lines = weeklyFocus(settings.activeDays, subjects, focusSubject);
  fill(
    focus,
    lines.map(({ day, subject }) =>
      el("li", {}, el("span", { className: "grow quiet" }, day), el("b", { className: "strong" }, subject)),
    ),
  );
}

/** Returns a text such as "22.5h". Rounded, because sums of fractions can have many decimals. */
function inHours(hours: number) {
  // `toFixed` pads with zeros and `Number` drops them again: 22.5 becomes "22.50" and then 22.5.
  return `${Number(hours.toFixed(2))}h`;
}

function save() {
  // A timer left from an earlier save would otherwise empty the new message too soon, including
  // the error below, which has no timer and stays until the next save.
  clearTimeout(hiding);
  if (!saveStudyPlan(settings)) {
    return fill(saved, "Could not save your study plan. Free some space and try again.");
  }
  fill(saved, "Study plan saved — your goal and schedule are updated.");
  hiding = setTimeout(() => fill(saved), SAVED_SHOWN_MS);
}
