/*
 * Builds and shows the help page as soon as it is imported: a searchable list of questions beside
 * links to the support tickets. Each keystroke runs the search again and replaces the whole list.
 * The list and the "no matches" note are created once and shared with the filter, which changes
 * them in place.
 */
import { SUPPORT_EMAIL } from "#common/settings.ts";
import { FIRST_ANSWERS, findAnswers, type HelpAnswer } from "~/lib/help-answers.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";

const list = el("div", { className: "rows" });
const none = el("p", { className: "quiet" }, "No matching questions. Try the feedback form.");

show(
  el(
    "main",
    { className: "page columns" },
    el(
      "div",
      {},
      el("button", { className: "link back", onclick: () => history.back() }, icon("chevron-left"), "Back"),
      el("h1", { className: "headline" }, "How can we help you?"),
      searchField(),
      el("h2", { className: "lead section" }, "Frequently Asked Questions"),
      list,
      none,
    ),
    supportTickets(),
  ),
);
// Fills the list for the first time; until this runs, the list is empty and the note about no
// matches is visible.
filterFaqs("");

function searchField() {
  const field = el("input", {
    type: "search",
    className: "input",
    placeholder: "Search for answers...",
    ariaLabel: "Search for answers",
    // The handler can refer to the field it belongs to because it first runs after the field has
    // been assigned.
    oninput: () => filterFaqs(field.value),
  });
  return field;
}

function filterFaqs(text: string) {
  // FIRST_ANSWERS is passed along with the text on every search, also for the empty text at the
  // start.
  const found = findAnswers(text, FIRST_ANSWERS);
  fill(list, found.map(question));
  // Exactly one of the two has something to show: with no results the list is empty and the note
  // appears.
  none.hidden = found.length > 0;
}

/** The shared name makes the browser close the other entries when one is opened. */
function question({ question, answer }: HelpAnswer) {
  return el(
    "details",
    { name: "faq" },
    el("summary", {}, el("span", { className: "strong grow" }, question), icon("chevron-down", "quiet")),
    el("p", { className: "reading" }, answer),
  );
}

function supportTickets() {
  return el(
    "aside",
    { className: "side" },
    el(
      "section",
      {},
      el("h2", { className: "lead" }, "Support Tickets"),
      el(
        "p",
        { className: "quiet" },
        "Open a ticket and our team will reply here and by email — you can track status, attach screenshots, and continue the conversation any time.",
      ),
      el("a", { className: "action primary", href: addressOf("newTicket") }, "New Support Ticket"),
    ),
    el(
      "section",
      {},
      el(
        "a",
        { className: "tickets", href: addressOf("tickets") },
        el("b", { className: "link" }, "Track My Tickets"),
        el("span", { className: "note" }, "View status, replies, and history"),
      ),
      el(
        "p",
        { className: "note" },
        "Direct Email: ",
        el("a", { className: "link", href: `mailto:${SUPPORT_EMAIL}` }, SUPPORT_EMAIL),
      ),
    ),
  );
}
