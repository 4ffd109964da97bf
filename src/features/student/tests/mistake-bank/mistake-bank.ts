import { mistakesBySubject } from "~/lib/practice/history/mistake-ledger.ts";
import { questionPreview } from "~/lib/practice/question-preview.ts";
import { buildRetrySession } from "~/lib/practice/session-builders.ts";
import type { StoredQuestion } from "~/lib/practice/stored-question.ts";
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, show } from "../../../../core/element.ts";
import { backTo, pageHead } from "../../../../shared/components/ui/page-head.ts";
import { subjectTile } from "../../../../shared/components/ui/subject-tile.ts";
import { startTest } from "../../../../shared/services/start-test.ts";

const MAX_PREVIEWS = 3;

const content = el("div");
show(
  el(
    "main",
    { className: "page" },
    pageHead(
      backTo(addressOf("tests"), "Back to Tests"),
      "Mistake Bank",
      "Every question you're still getting wrong — drill them until they stick.",
    ),
    content,
  ),
);
render();
// The student may have finished a test in another window.
addEventListener("focus", render);

function render() {
  const bank = mistakesBySubject();
  const total = Object.values(bank).flat().length;
  const mostFirst = Object.entries(bank).sort(([, one], [, other]) => other.length - one.length);
  const retry = (names: string[]) => void startTest(buildRetrySession(bank, names));
  if (total === 0) return fill(content, nothingToReview());
  return fill(
    content,
    el(
      "section",
      { className: "line summary" },
      el(
        "div",
        { className: "grow" },
        el("h2", { className: "title" }, `${counted(total, "question")} to fix`),
        el("p", { className: "note" }, `Across ${counted(mostFirst.length, "subject")}`),
      ),
      el(
        "button",
        { name: "all", className: "action primary", onclick: () => retry(Object.keys(bank)) },
        "Retry All",
      ),
    ),
    mostFirst.map(([name, missed]) => subjectSection(name, missed, () => retry([name]))),
  );
}

function nothingToReview() {
  return el(
    "section",
    { className: "empty" },
    el("h2", { className: "title" }, "Nothing to review"),
    el(
      "p",
      { className: "reading quiet" },
      "Missed questions from your tests will collect here so you can practice them again. Once you answer one correctly, it drops out of the bank.",
    ),
    el("a", { className: "action primary", href: addressOf("tests") }, "Take a Test"),
  );
}

function subjectSection(name: string, missed: StoredQuestion[], retry: () => void) {
  const rest = missed.length - MAX_PREVIEWS;
  return el(
    "section",
    { className: "missed", ariaLabel: name },
    subjectTile(name),
    el(
      "div",
      {},
      el("h2", { className: "lead" }, name),
      el("p", { className: "note" }, `${missed.length} missed`),
    ),
    el("button", { name, className: "action compact", onclick: retry }, "Retry"),
    el(
      "ul",
      {},
      missed.slice(0, MAX_PREVIEWS).map(({ text }) => el("li", {}, questionPreview(text))),
      rest > 0 && el("li", { className: "note" }, `+${rest} more`),
    ),
  );
}
