import type { SchoolAssignment, SchoolFeed } from "#common/api/school-life.ts";
import { cachedSchoolFeed, syncSchoolFeed } from "~/lib/school/school-feed.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { el, fill, show } from "../../../core/element.ts";
import { figures } from "../../../shared/components/ui/figures.ts";
import { backButton, pageHead } from "../../../shared/components/ui/page-head.ts";
import { handIn } from "./hand-in.ts";
import { isHandedIn } from "./homework.ts";
import { exam, homework, material, notice, section } from "./school-items.ts";

const school = el("span", {}, "My School");
const className = el("span");
const content = el("div");

show(
  el(
    "main",
    { className: "page" },
    pageHead(backButton(), school, className, el("span", { className: "pill blue" }, "Student portal")),
    content,
  ),
);
draw(cachedSchoolFeed());
void refresh();

async function refresh() {
  // If the session has ended, keep showing the stored data until the student signs in again.
  if (!isSignedIn() && stored.endedSession.read()) return;
  if (!isSignedIn()) return drawNotLinked();
  try {
    const feed = await syncSchoolFeed();
    if (!feed.member) stored.schoolFeed.remove();
    draw(feed);
  } catch {
    draw(cachedSchoolFeed());
  }
}

function draw(feed: SchoolFeed) {
  if (!feed.member) return drawNotLinked();
  const { assignments, exams, announcements, materials } = feed;
  fill(school, feed.school?.name || "My School");
  fill(className, feed.class && `Class ${feed.class.name}`);
  fill(
    content,
    figures(
      ["Homework due", assignments.filter((assignment) => !isHandedIn(assignment)).length],
      ["Mock exams", exams.length],
      ["Materials", materials.length],
      ["Notices", announcements.length],
    ),
    el(
      "div",
      { className: "columns" },
      el(
        "div",
        {},
        section(
          "Homework",
          "Nothing set right now.",
          assignments.map((assignment) => homework(assignment, () => submit(assignment))),
        ),
        section("Mock exams", "Your school has not set one.", exams.map(exam)),
      ),
      el(
        "div",
        { className: "side" },
        section("Notices", "No notices.", announcements.map(notice)),
        section("Learning materials", "Nothing shared yet.", materials.map(material)),
      ),
    ),
  );
}

function drawNotLinked() {
  fill(
    content,
    el(
      "section",
      { className: "empty" },
      el("h2", { className: "title" }, "You're not linked to a school"),
      el(
        "p",
        { className: "reading quiet" },
        "Once your school has added your account, its notices, homework and mock exams appear here.",
      ),
    ),
  );
}

async function submit(assignment: SchoolAssignment) {
  if (await handIn(assignment)) await refresh();
}
