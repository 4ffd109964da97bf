import type { SupportTicket } from "#common/api/support.ts";
import { dayInNumbers } from "#common/dates-and-numbers.ts";
import { listTickets } from "~/lib/support/tickets.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { backButton, pageHead } from "../../../../shared/components/ui/page-head.ts";
import { statusPill } from "./status-pill.ts";

const list = el("div", { className: "tickets" }, status("Loading your tickets…"));

show(
  el(
    "main",
    { className: "page" },
    pageHead(
      backButton(),
      "My Tickets",
      "",
      el("a", { className: "action", href: addressOf("newTicket") }, icon("plus"), "New Ticket"),
    ),
    list,
  ),
);
void load();

async function load() {
  try {
    fill(list, contentOf(await listTickets()));
  } catch {
    fill(list, status("Could not load tickets — check your connection."));
  }
}

function contentOf(tickets: SupportTicket[] | null) {
  if (!tickets) return status("Please sign in to view your tickets.");
  if (tickets.length > 0) return el("div", { className: "rows" }, tickets.map(row));
  return el(
    "section",
    { className: "empty" },
    el("h2", { className: "title" }, "No tickets yet"),
    el("p", { className: "quiet" }, "Reach out any time — we usually reply within a day."),
  );
}

function row({ id, ticket_number, status, subject, category_name, updated_at }: SupportTicket) {
  return el(
    "a",
    { href: addressOf("ticket", { id: String(id) }) },
    el(
      "span",
      { className: "grow" },
      el("b", { className: "strong" }, subject),
      el("span", { className: "note" }, `${category_name || "General"} · ${dayInNumbers(updated_at)}`),
    ),
    el("span", { className: "note" }, ticket_number),
    statusPill(status),
    icon("chevron-right", "quiet"),
  );
}

function status(text: string) {
  return el("p", { className: "quiet", role: "status" }, text);
}
