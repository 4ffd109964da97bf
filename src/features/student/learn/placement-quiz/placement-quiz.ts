import { toBundleSlug } from "#common/slugs.ts";
import { letterOf, type StoredQuestion } from "~/lib/practice/stored-question.ts";
import { stored } from "~/lib/storage/stored.ts";
import { addressOf } from "../../../../core/address.ts";
import { db } from "../../../../core/db/db.ts";
import { type Child, el, fill, icon, show } from "../../../../core/element.ts";
import { choice, markChoices, showChosen } from "../../../../shared/components/ui/choice.ts";
import { ring } from "../../../../shared/components/ui/ring.ts";
import { questionText } from "../../../../shared/questions/question-text.ts";
import { DRAWN, placementOf, sampleQuestions } from "./placement.ts";

const subject = new URLSearchParams(location.search).get("subject") || "Biology";
document.title = `Placement Quiz — ${subject}`;

const page = el("main", { className: "whole" });
show(page);
intro();

function intro() {
  showPhase([
    el("h1", { className: "headline" }, "Placement Quiz"),
    el(
      "p",
      { className: "reading" },
      "10 quick questions to assess your starting level for ",
      el("b", {}, subject),
      ". Your answers help us personalise what you learn next.",
    ),
    el(
      "ul",
      { className: "facts" },
      el("li", {}, icon("timer"), "~5 minutes"),
      el("li", {}, icon("target"), "Sets your skill baseline"),
      el("li", {}, icon("trending-up"), "Calibrates lesson difficulty"),
    ),
    el(
      "div",
      { className: "line" },
      el("button", { className: "action primary", onclick: start }, "Start Quiz"),
      el("a", { className: "action plain", href: addressOf("learn") }, "Skip for now"),
    ),
  ]);
}

async function start() {
  showPhase(el("p", { className: "quiet", role: "status" }, "Loading questions…"));
  const questions = await drawQuestions();
  if (questions.length > 0) return ask(questions, 0, 0);
  showPhase([
    el("p", { className: "lead", role: "status" }, `No questions available for ${subject} yet.`),
    el("a", { className: "action primary", href: addressOf("learn") }, "Go Back"),
  ]);
}

async function drawQuestions() {
  try {
    await db.init();
    return sampleQuestions(db.getPracticeQuestions(subject, "Random", DRAWN));
  } catch {
    return [];
  }
}

/** Shows the question at index `at`. `score` is the number of right answers so far. */
function ask(questions: StoredQuestion[], at: number, score: number) {
  const question = questions[at];
  if (!question) return finish(score, questions.length);
  const isLast = at === questions.length - 1;
  let chosen: HTMLButtonElement | undefined;

  const options = question.options
    .map((text, place) => ({ text, letter: letterOf(place) }))
    .filter(({ text }) => text !== "");
  const buttons = options.map(({ text, letter }, place) =>
    choice(letter.toUpperCase(), questionText("span", text), () => choose(buttons[place])),
  );
  const isRight = (place: number) => options[place]?.letter === question.correctAnswer;
  const confirm = el("button", { className: "action primary", hidden: true, onclick: reveal }, "Confirm");
  const heading = el("h1", { className: "label quiet", tabIndex: -1 }, `Question ${at + 1}`);

  function choose(button?: HTMLButtonElement) {
    if (!button) return;
    chosen = button;
    showChosen(buttons, button);
    confirm.hidden = false;
  }

  function reveal() {
    if (!chosen) return;
    markChoices(buttons, chosen, isRight);
    const earned = isRight(buttons.indexOf(chosen)) ? 1 : 0;
    const next = el(
      "button",
      {
        className: "action primary",
        onclick: () => ask(questions, at + 1, score + earned),
      },
      isLast ? "See Results" : "Next Question",
      icon("arrow-right"),
    );
    confirm.replaceWith(next);
    next.focus();
  }

  showPhase(
    [heading, questionText("div", question.text, "question"), el("div", { className: "options" }, buttons)],
    {
      beside: el("p", { className: "label" }, `${at + 1}/${questions.length}`),
      progress: (100 * (at + 1)) / questions.length,
      foot: confirm,
    },
  );
  heading.focus();
}

const TONES = { "Solid foundation": "right", "Building up": "warm", "Needs practice": "wrong" };

function finish(score: number, total: number) {
  const result = placementOf(score, total, new Date());
  stored.placementDone(subject).keep("true");
  stored.placementResult(toBundleSlug(subject)).keep(result);
  showPhase([
    el(
      "div",
      { className: TONES[result.level] },
      ring(160, result.pct / 100, el("b", { className: "figure" }, `${result.pct}%`)),
    ),
    el("h1", { className: "headline" }, result.level),
    el(
      "p",
      { className: "reading" },
      `${score}/${total} correct. Your lessons are now calibrated — easier items will fill gaps and harder ones will be unlocked as your mastery grows.`,
    ),
    el("a", { className: "action primary", href: addressOf("learn") }, "Start Learning"),
  ]);
}

/** Replaces the page's content. The close button discards the student's progress. */
function showPhase(content: Child, { beside, progress = 0, foot }: Frame = {}) {
  fill(
    page,
    el(
      "header",
      { className: "head" },
      el("a", { className: "icon-button", href: addressOf("learn"), title: "Close" }, icon("x")),
      el("p", { className: "strong grow" }, subject),
      beside,
    ),
    el("span", { className: "progress", hidden: !foot }, el("i", { style: { width: `${progress}%` } })),
    el("div", { className: "item" }, content),
    foot && el("footer", { className: "foot" }, foot),
  );
}

interface Frame {
  beside?: Child;
  /** In percent. */
  progress?: number;
  foot?: Child;
}
