import {
  buildDailyChallenge,
  isChallengeDone,
  markChallengeDone,
  pickChallengeSubjects,
} from "~/lib/practice/setup/daily-challenge.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, icon, show } from "../../../../core/element.ts";
import { startTest } from "../../../../shared/services/start-test.ts";
import { emptyState, pageTop } from "../page-top.ts";

const subjects = pickChallengeSubjects();

show(
  el(
    "main",
    { className: "page" },
    pageTop("Daily Challenge", "A quick mixed-subject warm-up, once a day."),
    isChallengeDone(new Date()) ? done() : subjects.length > 0 ? ready() : noSubjects(),
  ),
);

function ready() {
  return emptyState(
    `8 questions, ${subjects.length} subject${subjects.length > 1 ? "s" : ""}`,
    `A fast warm-up mixing ${subjects.join(", ")} — takes about 5 minutes.`,
    el("button", { className: "action primary", onclick: start }, "Start Challenge", icon("arrow-right")),
    el(
      "ul",
      { className: "subjects", ariaLabel: "Subjects" },
      subjects.map((name) => el("li", { className: "pill" }, name)),
    ),
  );
}

async function start() {
  const now = new Date();
  // The challenge counts as taken only if the test has started.
  if (await startTest(buildDailyChallenge(subjects, now))) markChallengeDone(now);
}

function done() {
  return emptyState(
    "Today's challenge is done",
    "Come back tomorrow for a fresh set of questions across your subjects.",
    el("a", { className: "action", href: addressOf("learn") }, "Back to Learn"),
  );
}

function noSubjects() {
  return emptyState(
    "No subjects yet",
    "Download a few subjects to unlock the Daily Challenge.",
    el("a", { className: "action primary", href: addressOf("downloadManager") }, "Open Download Manager"),
  );
}
