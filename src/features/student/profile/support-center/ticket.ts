import type { TicketMessage } from "#common/api/support.ts";
import { momentInWords } from "#common/dates-and-numbers.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { isClosed } from "~/lib/support/ticket-status.ts";
import { type OpenTicket, openTicket, reopenTicket } from "~/lib/support/tickets.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { outsideLink } from "../../../../shared/components/ui/outside-link.ts";
import { sessionProblem } from "../../../../shared/services/end-session.ts";
import { ratingStars } from "./rating-stars.ts";
import { replyForm } from "./reply-form.ts";
import { statusPill } from "./status-pill.ts";

const id = new URLSearchParams(location.search).get("id") ?? "";
const head = el("div", { className: "grow" });
const thread = el("div", { className: "thread" });
const foot = el("footer", { className: "foot", hidden: true });
const reply = replyForm(id, load);

show(
  el(
    "main",
    { className: "whole ticket" },
    el(
      "header",
      { className: "head" },
      el(
        "a",
        { className: "action compact", href: addressOf("tickets") },
        icon("chevron-left"),
        "My Tickets",
      ),
      head,
    ),
    thread,
    foot,
  ),
);
if (id && isSignedIn()) {
  say("Loading ticket…");
  load().catch((failure) => say(sessionProblem(failure) ?? "Could not load ticket — check your connection."));
} else say("Please sign in to view this ticket.");

function say(text: string) {
  fill(thread, el("p", { className: "quiet", role: "status" }, text));
}

async function load() {
  draw(await openTicket(id));
}

function draw(ticket: OpenTicket) {
  const { ticket_number, status, subject, attachments, messages } = ticket;
  fill(
    head,
    el("p", { className: "line note" }, ticket_number, statusPill(status)),
    el("h1", { className: "lead" }, subject),
  );
  fill(
    thread,
    attachments.length > 0 &&
      el(
        "p",
        { className: "attachments" },
        attachments.map(({ filename, url }) => outsideLink(url, icon("paperclip"), filename)),
      ),
    messages.map(message),
  );
  fill(foot, isClosed(status) ? closedPanel(ticket) : reply);
  foot.hidden = false;
  // Scrolls to the latest message.
  thread.scrollTop = thread.scrollHeight;
}

function message({ sender_type, body, created_at }: TicketMessage) {
  if (sender_type === "system") return el("p", { className: "note system" }, body);
  const isOurs = sender_type === "admin";
  return el(
    "div",
    { className: isOurs ? "message left" : "message" },
    el("p", { className: "words" }, body),
    el("p", { className: "note" }, `${isOurs ? "Vazuzevu Support" : "You"} · ${momentInWords(created_at)}`),
  );
}

const closedPanel = ({ rating }: OpenTicket) => [
  ratingStars(id, rating),
  el("button", { className: "action compact", onclick: reopen }, "Issue not fixed? Reopen ticket"),
];

/** Ignores failures: reloading the ticket shows whether it was reopened. */
async function reopen() {
  await reopenTicket(id).catch(() => {});
  await load().catch(() => {});
}
