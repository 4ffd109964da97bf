/*
 * Shows a built-in quotation at once, then tries to replace it with one fetched from
 * QUOTATIONS_ORIGIN. Both go through showQuote, which refills the same two paragraphs, so the
 * section has words while the request runs.
 */
import { QUOTATIONS_ORIGIN } from "#common/settings.ts";
import { pickRandomQuote } from "~/lib/home/dashboard-stats.ts";
import { QUOTES } from "~/lib/home/greeting/quotations.ts";
import { el, fill } from "../../../../core/element.ts";

const quote = el("p", { className: "quote" });
const author = el("p", { className: "note" });

export const dailyMotivation = el(
  "section",
  { className: "section" },
  el("h2", { className: "label quiet" }, "Daily Motivation"),
  quote,
  author,
);

// A built-in quotation, which stays if the service sends none.
const own = pickRandomQuote(QUOTES);
showQuote(own.text, own.by);
void fetchQuote().catch(() => {});

async function fetchQuote() {
  const answer = await fetch(QUOTATIONS_ORIGIN, { credentials: "omit" });
  const fetched = pickRandomQuote((await answer.json()) as { text?: string; author?: string | null }[]);
  // A failed request or a body that isn't JSON rejects before this line, and the built-in
  // quotation stays. An author sent as "Name, Book" is cut to "Name".
  if (answer.ok && fetched.text) showQuote(fetched.text, fetched.author?.split(",")[0]);
}

function showQuote(text: string, by: string | undefined) {
  fill(quote, `"${text}"`);
  fill(author, `— ${by || "Unknown"}`);
}
