import { getTestHistory } from "~/lib/practice/history/history.ts";
import { mistakeCount } from "~/lib/practice/history/mistake-ledger.ts";
import { counted } from "~/lib/words/counted.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, icon } from "../../../../core/element.ts";
import { insightCard } from "./insight-card.ts";
import { quickRetakeCard } from "./quick-retake-card.ts";
import { targetedPractice } from "./targeted-practice.ts";

/** Further ways to practise, shown beside the test builder. */
export function sideCards(subjects: string[]) {
  const history = getTestHistory();
  const targeted = targetedPractice(subjects);
  return el(
    "aside",
    { className: "side" },
    insightCard(history, targeted),
    targeted.card,
    mistakeBankCard(),
    quickRetakeCard(history),
  );
}

function mistakeBankCard() {
  const count = mistakeCount();
  return el(
    "a",
    { className: "line mistakes", href: addressOf("mistakeBank") },
    el(
      "span",
      { className: "grow" },
      el("b", { className: "lead" }, "Mistake Bank"),
      el(
        "span",
        { className: "note" },
        count > 0 ? `${counted(count, "question")} to fix` : "Nothing to fix — nice!",
      ),
    ),
    icon("chevron-right"),
  );
}
