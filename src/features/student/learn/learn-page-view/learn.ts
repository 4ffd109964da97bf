import { messageOf } from "#common/failure.ts";
import { bridge } from "~/lib/bridge.ts";
import { refreshFlags } from "~/lib/flags.ts";
import { loadAnnouncements } from "~/lib/home/announcements.ts";
import { stored } from "~/lib/storage/stored.ts";
import { subjectMeta } from "~/lib/subjects/subject-look.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import { subjectTile } from "../../../../shared/components/ui/subject-tile.ts";
import { ownSubjects } from "../../../../shared/services/own-subjects.ts";
import { announcementStrip } from "./announcement-strip.ts";
import { progressIn } from "./subject-figures.ts";
import { toolbox } from "./toolbox.ts";

const subjects = ownSubjects();
const news = el("section", { className: "section", hidden: true });

show(
  el(
    "main",
    { className: "page" },
    el("h1", { className: "for-screen-readers" }, "Learn"),
    el("div", { className: "launchers" }, explainers(), tutor()),
    adaptiveLearning(),
    news,
    continueLearning(subjects.slice(0, 2)),
    toolbox(subjects),
  ),
);
void showAnnouncements();
void syncFeatureFlags();
void syncContent();

function explainers() {
  return el(
    "a",
    { className: "explainers", href: addressOf("explainer") },
    el("span", { className: "pill warm" }, "New"),
    el("h2", { className: "headline" }, "Animated Explainers"),
    el("p", {}, "Watch Zorby teach a topic — narrated, animated, and offline-friendly."),
    el("span", { className: "strong" }, "Watch now →"),
  );
}

/** Names the subject of the student's first test, which they are most likely to have forgotten. */
function tutor() {
  const name = stored.testHistory.read().at(-1)?.subjects[0]?.name;
  return el(
    "section",
    { className: "tutor" },
    el("p", { className: "label quiet" }, "AI Tutor"),
    el("h2", { className: "title" }, name ? `Stuck on ${name}?` : "Need help with today's lesson?"),
    el(
      "p",
      { className: "quiet" },
      name ? `Ask me to explain any ${name} topic, simply.` : "Ask me to explain any topic, simply.",
    ),
    el("a", { className: "action", href: addressOf("aiTutor") }, icon("sparkles"), "Ask AI"),
  );
}

function adaptiveLearning() {
  return el(
    "section",
    { className: "section" },
    el("h2", { className: "lead" }, "Adaptive Learning"),
    el(
      "nav",
      { className: "ways" },
      way(
        addressOf("modules", { subject: "Biology" }),
        "brain",
        "Adaptive Lessons",
        "Bite-size interactive lessons that adapt to what you've mastered. Build skills step by step.",
      ),
      way(
        addressOf("pastPapers"),
        "file-text",
        "Past Papers",
        "Browse full past papers year by year with answers and explanations shown.",
      ),
    ),
  );
}

function way(href: string, drawing: IconName, title: string, text: string) {
  return el(
    "a",
    { href },
    icon(drawing),
    el("span", {}, el("b", { className: "lead" }, title), el("span", { className: "note" }, text)),
  );
}

function continueLearning(names: string[]) {
  return el(
    "section",
    { className: "section" },
    el("h2", { className: "lead" }, "Continue Learning"),
    el("div", { className: "next" }, names.map(subjectCard)),
  );
}

function subjectCard(subject: string, place: number) {
  const look = subjectMeta(subject);
  const percent = progressIn(subject);
  return el(
    "a",
    { className: "subject", style: { "--subject": look.accent }, href: addressOf("syllabus", { subject }) },
    subjectTile(subject, look),
    el(
      "div",
      { className: "grow" },
      el(
        "h3",
        { className: "title" },
        el("span", { className: place === 0 ? "marked" : "" }, subject),
        " ",
        el("span", { className: "pill" }, "Active"),
      ),
      el("p", { className: "note" }, look.topic),
      el(
        "p",
        { className: "line" },
        el("span", { className: "progress grow" }, el("i", { style: { width: `${percent}%` } })),
        el("b", { className: "label" }, `${percent}%`),
      ),
    ),
    el("span", { className: place === 0 ? "action primary" : "action" }, icon("play")),
  );
}

async function showAnnouncements() {
  const announcements = await loadAnnouncements();
  if (announcements.length === 0) return;
  fill(news, announcementStrip(announcements));
  news.hidden = false;
}

async function syncFeatureFlags() {
  const deviceId = await Promise.resolve(bridge()?.getDeviceId?.()).catch(() => undefined);
  await refreshFlags(deviceId || undefined);
}

/** Imported only after the page has been shown, so that it doesn't delay it. */
async function syncContent() {
  try {
    const { syncUnifiedContent } = await import("../../../../core/services/unifiedContentSync.ts");
    await syncUnifiedContent();
  } catch (failure) {
    console.warn("[learn] unified content sync unavailable:", messageOf(failure));
  }
}
