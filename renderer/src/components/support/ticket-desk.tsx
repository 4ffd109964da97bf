import type { ReactNode } from "react";
import type { SupportTicket } from "#common/api/support.ts";
import { dayInNumbers } from "#common/dates-and-numbers.ts";
import { Action } from "~/components/action.tsx";
import { Desk } from "~/components/desk.tsx";
import { BackButton } from "~/components/icon-button.tsx";
import { Pill } from "~/components/page-kit.tsx";
import { Pressable } from "~/components/pressable.tsx";
import { isTrial } from "~/lib/flags.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { statusChip } from "~/lib/support/ticket-status.ts";

interface TicketDeskProps {
  tickets: SupportTicket[];
  /** The id of the open ticket. */
  openId?: string;
  children: ReactNode;
}

/** The list of the student's tickets beside the open one. */
export function TicketDesk({ tickets, openId, children }: TicketDeskProps) {
  const navigate = useNavigate();
  return (
    <Desk
      header={<TicketsHeader isTicketOpen={openId !== undefined} />}
      listName="My Tickets"
      onBackToList={openId === undefined ? undefined : () => navigate(pathTo("tickets"))}
      list={
        <ul aria-label="Tickets">
          {tickets.map((ticket) => (
            <li key={ticket.id} ref={String(ticket.id) === openId ? bringIntoView : undefined}>
              <TicketRow ticket={ticket} isOpen={String(ticket.id) === openId} />
            </li>
          ))}
        </ul>
      }
    >
      {children}
    </Desk>
  );
}

/** Scrolls the list to the open ticket, because every ticket is its own page whose list starts at the top. */
const bringIntoView = (row: HTMLElement | null) => row?.scrollIntoView({ block: "nearest" });

export const TicketsHeader = ({ isTicketOpen = false }) => (
  <header className="desk-header">
    {isTicketOpen ? <BackButton href={pathTo("tickets")} label="My Tickets" /> : <BackButton />}
    <h1 className="title flex-1">My Tickets</h1>
    {!isTrial() && (
      <Action compact kind={isTicketOpen ? "secondary" : "primary"} href={pathTo("new-ticket")}>
        New Ticket
      </Action>
    )}
  </header>
);

function TicketRow({ ticket, isOpen }: { ticket: SupportTicket; isOpen: boolean }) {
  const { id, ticket_number, status, subject, category_name, updated_at } = ticket;
  return (
    <Pressable
      href={pathTo("ticket", { id })}
      aria-current={isOpen ? "page" : undefined}
      className="item-row"
    >
      <span className="grid min-w-0 flex-1 gap-0.5">
        <span className="note flex items-center justify-between gap-2">
          {ticket_number} <StatusChip status={status} />
        </span>
        <span className="strong">{subject}</span>
        <span className="note">
          {[category_name || "General", dayInNumbers(updated_at)].filter(Boolean).join(" · ")}
        </span>
      </span>
    </Pressable>
  );
}

export function StatusChip({ status }: { status: string }) {
  const { label, tone } = statusChip(status);
  return <Pill tone={tone}>{label}</Pill>;
}
