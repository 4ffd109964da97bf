import "./support.css";
import clsx from "clsx";
import { Paperclip } from "lucide-react";
import { useSearchParams } from "react-router";
import type { TicketMessage } from "#common/api/support.ts";
import { momentInWords } from "#common/dates-and-numbers.ts";
import { NO_SUPPORT_TEAM } from "#common/trial.ts";
import { Each } from "~/components/each.tsx";
import { LoadFailure } from "~/components/load-failure.tsx";
import { isTrial } from "~/lib/flags.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { isClosed } from "~/lib/support/ticket-status.ts";
import type { OpenTicket } from "~/lib/support/tickets.ts";
import { useTicket, useTickets } from "~/lib/support/use-tickets.ts";
import { titleFace } from "~/lib/words/title-face.ts";
import { ClosedPanel } from "./closed-panel.tsx";
import { ReplyForm } from "./reply-form.tsx";
import { StatusChip, TicketDesk } from "./ticket-desk.tsx";

export function TicketScreen() {
  const [address] = useSearchParams();
  const id = address.get("id") ?? "";
  const { data: tickets } = useTickets();
  return (
    <TicketDesk tickets={tickets ?? []} openId={id}>
      {id && isSignedIn() ? (
        <Thread key={id} id={id} />
      ) : (
        <Status>Please sign in to view this ticket.</Status>
      )}
    </TicketDesk>
  );
}

const Status = ({ children }: { children: string }) => (
  <p role="status" className="note m-auto">
    {children}
  </p>
);

function Thread({ id }: { id: string }) {
  const { data: ticket, isFetching, refetch } = useTicket(id);
  if (!ticket && isFetching) return <Status>Loading ticket…</Status>;
  if (!ticket) {
    return (
      <LoadFailure className="m-auto justify-center p-5 text-center" onRetry={refetch}>
        Could not load ticket — check your connection.
      </LoadFailure>
    );
  }
  return (
    <>
      <ThreadHeader ticket={ticket} />
      <div className="ticket-messages">
        <ol>
          <Each of={ticket.messages}>{(message) => <Message message={message} />}</Each>
        </ol>
      </div>
      <footer className="ticket-foot">
        {isTrial() ? (
          <p>{NO_SUPPORT_TEAM}</p>
        ) : isClosed(ticket.status) ? (
          <ClosedPanel ticket={ticket} />
        ) : (
          <ReplyForm id={id} />
        )}
      </footer>
    </>
  );
}

const ThreadHeader = ({ ticket }: { ticket: OpenTicket }) => (
  <header className="ticket-head">
    <p className="note flex items-center gap-2.5">
      {ticket.ticket_number} <StatusChip status={ticket.status} />
    </p>
    <h2 className={`lead mt-1 ${titleFace(ticket.subject)}`}>{ticket.subject}</h2>
    {ticket.attachments.length > 0 && (
      <ul className="mt-1.5 flex flex-wrap gap-x-5 gap-y-1">
        {ticket.attachments.map(({ url, filename }) => (
          <li key={url}>
            <a
              href={url}
              className="link inline-flex items-center gap-1.5"
              onClick={(press) => {
                press.preventDefault();
                openOutside(url);
              }}
            >
              <Paperclip size={16} /> {filename}
            </a>
          </li>
        ))}
      </ul>
    )}
  </header>
);

function Message({ message: { sender_type, body, created_at } }: { message: TicketMessage }) {
  if (sender_type === "system") return <li className="note text-center italic">{body}</li>;
  const isOurs = sender_type === "admin";
  const side = isOurs && "left";
  return (
    <li className={clsx("ticket-message", side)}>
      <p className={clsx("bubble", side)}>{body}</p>
      <p className="note">
        {isOurs ? "Vazuzevu Support" : "You"} · {momentInWords(created_at)}
      </p>
    </li>
  );
}
