import { TICK } from "~/lib/onboarding/features.ts";
import { assetAddress } from "../../core/address.ts";
import { type Child, el, show } from "../../core/element.ts";
import { answerSheet } from "./answer-sheet.ts";

/** Shows a page that comes before the set-up, with a pane beside it in wide windows. */
export const showBesidePane = (pane: Child, task: HTMLElement) =>
  show(
    el(
      "main",
      { className: "start" },
      el(
        "aside",
        { className: "pane" },
        el("img", { className: "logo", src: assetAddress("images/logo.png"), alt: "Vazuzevu", height: 56 }),
        pane,
      ),
      task,
    ),
  );

/** The main part of the page. `isWide` is for content that needs more room than a form. */
export const task = (isWide: boolean, ...content: Child[]) =>
  el("section", { className: isWide ? "task wide" : "task" }, ...content);

export const taskHeading = (title: Child, line: Child) =>
  el("header", {}, el("h1", { className: "headline" }, title), el("p", { className: "quiet" }, line));

/** Two lines, the second one in yellow. */
export const paneHeading = (first: string, second: string) => el("h2", {}, first, el("b", {}, second));

/** The pane for pages that need no specific one. */
export const plainPane = () => [
  paneHeading("Master Your Exams.", "Build Your Future."),
  answerSheet(TICK),
  trustedBy(),
];

export const trustedBy = () => el("p", { className: "quiet" }, "Trusted by 10,000+ Nigerian Students");
