import { toBundleSlug } from "#common/slugs.ts";
import { SUBJECTS } from "#common/subjects.ts";
import { addressOf } from "../../../../core/address.ts";
import {
  LearnModules,
  type ModuleLesson,
  type SubjectModule,
} from "../../../../core/data/modules/biology.ts";
import { completedLessonIds } from "../../../../core/data/modules/completed-lessons.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { iconNamed } from "../../../../core/icon-names.ts";
import { emptyState, pageTop } from "../page-top.ts";

const subject = subjectOf(new URLSearchParams(location.search).get("subject") || "Biology");
document.title = `${subject} Modules - Vazuzevu`;

const page = el("main", { className: "page arriving" });
let shown = "";
show(page);
refresh();
// The student may be returning from a completed lesson.
addEventListener("focus", refresh);
addEventListener("pageshow", refresh);
document.addEventListener("visibilitychange", refresh);

/** Redraws the page only if something has changed, because the student may be about to press a link. */
function refresh() {
  const modules = LearnModules.getModules(subject);
  const done = completedLessonIds(toBundleSlug(subject));
  const state = JSON.stringify([modules, done]);
  if (state === shown) return;
  page.classList.toggle("arriving", shown === "");
  shown = state;
  fill(page, ...(modules.length > 0 ? path(modules, new Set(done)) : nothingYet()));
}

/** Returns the subject's name. Lessons from the server link to this page with the subject's slug. */
function subjectOf(named: string) {
  const isKnown = LearnModules.getModules(named).some(({ id }) => id);
  return (!isKnown && SUBJECTS.find(({ slug }) => slug === named)?.name) || named;
}

function path(modules: SubjectModule[], done: Set<string>) {
  const lessons = modules.flatMap((module) => module.lessons);
  const ids = lessons.map(({ id }) => id);
  const completed = ids.filter((id) => done.has(id)).length;
  const percent = (100 * completed) / ids.length;
  const minutes = lessons.reduce((sum, lesson) => sum + lesson.minutes, 0);
  const progress: PathProgress = { ids, done, current: ids.find((id) => !done.has(id)) };
  return [
    pageTop(
      `${subject} Lessons`,
      `${ids.length} lessons · ~${minutes} min total`,
      el(
        "p",
        { className: "line" },
        el("span", { className: "note" }, `${completed}/${ids.length} completed`),
        el("b", { className: "title" }, `${Math.round(percent)}%`),
      ),
    ),
    el("span", { className: "progress" }, el("i", { style: { width: `${percent}%` } })),
    completed === ids.length &&
      el(
        "section",
        { className: "notice right complete" },
        el("h2", { className: "lead" }, "All lessons complete!"),
        el("p", {}, `You've mastered all ${ids.length} ${subject} lessons in this series.`),
      ),
    el(
      "div",
      { className: "modules" },
      modules.map((module, at) => moduleCard(module, at, progress)),
    ),
  ];
}

/** The lessons of all modules in order. */
interface PathProgress {
  ids: string[];
  done: Set<string>;
  /** The first lesson that isn't completed. */
  current: string | undefined;
}

function moduleCard(
  { title, description, icon: drawing, color, bg, lessons }: SubjectModule,
  at: number,
  progress: PathProgress,
) {
  const done = lessons.filter(({ id }) => progress.done.has(id)).length;
  return el(
    "section",
    {
      className: "module subject",
      style: { "--subject": color, "--subject-light": bg, "animation-delay": `${60 * at}ms` },
    },
    el(
      "header",
      {},
      el("span", { className: "tile" }, icon(iconNamed(drawing, "layout-grid"))),
      el(
        "div",
        { className: "grow" },
        el("h2", { className: "lead" }, title),
        description && el("p", { className: "note" }, description),
      ),
      el("b", { className: "label" }, `${done}/${lessons.length}`),
    ),
    el(
      "ol",
      { className: "path" },
      lessons.map((lesson) => el("li", {}, lessonRow(lesson, progress))),
    ),
  );
}

function lessonRow({ id, title, minutes }: ModuleLesson, { ids, done, current }: PathProgress) {
  const state = done.has(id) ? "done" : id === current ? "now" : "later";
  return el(
    "a",
    { className: state, href: addressOf("lesson", { id }) },
    el("span", { className: "lozenge" }, state === "done" ? icon("check") : ids.indexOf(id) + 1),
    el(
      "span",
      { className: "strong grow" },
      state === "now" ? el("span", { className: "marked" }, title) : title,
    ),
    el("span", { className: "note" }, `~${minutes} min`),
    state === "done"
      ? el("span", { className: "pill" }, "Done")
      : el("span", { className: "action compact" }, "Start"),
  );
}

function nothingYet() {
  return [
    pageTop(`${subject} Lessons`, "No modules available yet"),
    emptyState(
      "No modules yet",
      "Guided lesson modules for this subject are on the way. Try the Syllabus, Library, or Flashcards in the meantime.",
      el("a", { className: "action primary", href: addressOf("learn") }, "Back to Learn"),
    ),
  ];
}
