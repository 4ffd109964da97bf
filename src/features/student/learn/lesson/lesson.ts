import { isValidSlug } from "#common/slugs.ts";
import { subjectName } from "~/lib/subjects/subject-names.ts";
import { getSyncedLesson } from "~/lib/subjects/synced-content.ts";
import { addressOf, basePath } from "../../../../core/address.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { LessonPlayer } from "./lesson-player.ts";
import { readLesson } from "./read-lesson.ts";

const back = el("a", { className: "icon-button", title: "Back to lessons" }, icon("arrow-left"));
const about = el("p", { className: "note" }, "Lesson");
const title = el("h1", { className: "strong" }, "Loading…");
const counter = el("p", { className: "label" }, "—");
const bar = el("i", { style: { width: "0" } });
const stage = el("div", { className: "stage" });
const foot = el("footer", { className: "foot", hidden: true });

show(
  el(
    "main",
    { className: "whole" },
    el("header", { className: "head" }, back, el("div", { className: "grow" }, about, title), counter),
    el("span", { className: "progress" }, bar),
    stage,
    foot,
  ),
);
void start(new URLSearchParams(location.search).get("id"));

async function start(id: string | null) {
  if (!id) return refuse("No lesson was specified.");
  try {
    const lesson = readLesson(await loadLesson(id));
    if (lesson.items.length === 0) return refuse("This lesson has no content yet.");
    const { subject, level } = lesson;
    title.textContent = lesson.title || "Lesson";
    about.textContent = [subjectName(subject) || "Lesson", level].filter(Boolean).join(" · ");
    back.href = addressOf("modules", { subject });
    new LessonPlayer(lesson, { counter, bar, stage, foot }).renderItem();
  } catch (failure) {
    console.error(failure);
    refuse("We could not load this lesson. Please try again.");
  }
}

/** Prefers the server's version, because it is newer than the one that ships with the application. */
async function loadLesson(id: string): Promise<unknown> {
  const synced = getSyncedLesson(id);
  if (synced) return synced;
  if (!isValidSlug(id)) throw new Error(`No lesson can be called ${id}`);
  const answer = await fetch(`${basePath()}core/data/lessons/${id}.json`);
  if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
  return answer.json();
}

function refuse(reason: string) {
  title.textContent = "";
  fill(
    stage,
    el(
      "div",
      { className: "end" },
      el(
        "div",
        {},
        el("h2", { className: "headline" }, "Lesson unavailable"),
        el("p", { className: "quiet" }, reason),
        el("a", { className: "action primary", href: addressOf("learn") }, "Back to Learn"),
      ),
    ),
  );
}
