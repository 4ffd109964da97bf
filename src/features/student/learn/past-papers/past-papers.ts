import { messageOf } from "#common/failure.ts";
import { getPlanSubjects } from "~/lib/account/user-stats.ts";
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { type Child, el, fill, icon, show } from "../../../../core/element.ts";
import { openPage } from "../../../../core/open-page.ts";
import { pageHead } from "../../../../shared/components/ui/page-head.ts";
import { subjectTile } from "../../../../shared/components/ui/subject-tile.ts";
import { emptyState } from "../page-top.ts";
import { paperQuestion } from "./paper-question.ts";
import { questionsOfYear } from "./questions-of-year.ts";

const given = new URLSearchParams(location.search).get("subject") ?? "";
let subject = given;
let year = "";

const page = el("main", { className: "page" });
show(page);
void begin();

async function begin() {
  fill(page, head(), el("p", { className: "quiet", role: "status" }, "Loading…"));
  try {
    await db.init();
  } catch (failure) {
    return fill(page, head(), emptyState("Could not open the question bank", messageOf(failure)));
  }
  return draw();
}

function draw() {
  const view = year ? questions() : subject ? years() : subjects();
  fill(page, head(), view);
  scrollTo(0, 0);
}

function head() {
  return pageHead(
    el(
      "button",
      { name: "back", className: "icon-button", title: "Back", onclick: goBack },
      icon("arrow-left"),
    ),
    subject || "Past Papers",
    subject ? `Past Papers — ${year || "pick a year"}` : "Browse full past papers with answers shown.",
  );
}

function goBack() {
  if (year) year = "";
  else if (subject && !given) subject = "";
  else return openPage("learn");
  return draw();
}

function subjects(): Child {
  const names = getPlanSubjects();
  if (names.length === 0) {
    return emptyState(
      "No subjects downloaded",
      "Download subjects in the Download Manager first.",
      el("a", { className: "action primary", href: addressOf("downloadManager") }, "Open Download Manager"),
    );
  }
  const choose = (name: string) => {
    subject = name;
    draw();
  };
  return [
    el("h2", { className: "lead" }, "Pick a subject"),
    el(
      "div",
      { className: "choices" },
      names.map((name) =>
        el("button", { className: "option", onclick: () => choose(name) }, subjectTile(name), name),
      ),
    ),
  ];
}

function years(): Child {
  const known = listOrEmpty(() => db.getAvailableYears(subject)).map(String);
  const named = known.filter((name) => name && name !== "Random");
  if (named.length === 0) {
    return emptyState(
      "No past papers yet",
      "No years found for this subject. Make sure the subject is downloaded.",
    );
  }
  const open = (name: string) => {
    year = name;
    draw();
  };
  return [
    el("h2", { className: "lead" }, "Pick a year"),
    el(
      "div",
      { className: "years" },
      named.map((name) => el("button", { className: "chip", onclick: () => open(name) }, name)),
    ),
  ];
}

function questions(): Child {
  const asked = listOrEmpty(() => questionsOfYear(subject, year));
  if (asked.length === 0)
    return emptyState("No questions found", "This year has no questions available offline.");
  return [
    el(
      "p",
      { className: "note" },
      `${counted(asked.length, "question")} — click any question to reveal the answer`,
    ),
    el("ol", { className: "paper" }, asked.map(paperQuestion)),
  ];
}

/** Returns an empty list if the question bank can't be read. */
function listOrEmpty<Item>(read: () => Item[]) {
  try {
    return read();
  } catch {
    return [];
  }
}
