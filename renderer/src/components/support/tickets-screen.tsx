import { MessageSquare } from "lucide-react";
import type { ReactNode } from "react";
import { messageOf } from "#common/failure.ts";
import { NO_SUPPORT_TEAM } from "#common/trial.ts";
import { EmptySheet } from "~/components/desk.tsx";
import { StatePanel } from "~/components/page-kit.tsx";
import { LoadingState } from "~/components/page-layout.tsx";
import { isTrial } from "~/lib/flags.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useTickets } from "~/lib/support/use-tickets.ts";
import { TicketDesk, TicketsHeader } from "./ticket-desk.tsx";

export function TicketsScreen() {
  const { data: tickets, error, isFetching, refetch } = useTickets();
  if (error && !isFetching) {
    const reason = messageOf(error).replace(/\.$/, "");
    return (
      <WithoutTickets>
        <StatePanel
          inline
          kind="error"
          title="Could not load your tickets"
          description={`${reason && `${reason}. `}Your tickets are safe — this only failed to fetch them.`}
          actionLabel="Try again"
          onAction={refetch}
        />
      </WithoutTickets>
    );
  }
  if (tickets === undefined || error) {
    return (
      <WithoutTickets>
        <LoadingState label="Loading your tickets…" />
      </WithoutTickets>
    );
  }
  if (tickets === null) {
    return (
      <WithoutTickets>
        <StatePanel
          inline
          kind="empty"
          icon={MessageSquare}
          title="Sign in to see your tickets"
          description="Tickets belong to your account, so we need to know whose to show."
          actionLabel="Go to sign in"
          actionHref={pathTo("login")}
        />
      </WithoutTickets>
    );
  }
  if (tickets.length === 0) {
    return (
      <WithoutTickets>
        <StatePanel
          inline
          kind="empty"
          icon={MessageSquare}
          title="No tickets yet"
          description={isTrial() ? NO_SUPPORT_TEAM : "Reach out any time — we usually reply within a day."}
        />
      </WithoutTickets>
    );
  }
  return (
    <TicketDesk tickets={tickets}>
      <EmptySheet icon={MessageSquare} title="Pick a ticket to read it">
        What you wrote and what we answered will show up here.
      </EmptySheet>
    </TicketDesk>
  );
}

const WithoutTickets = ({ children }: { children: ReactNode }) => (
  <main className="screen">
    <TicketsHeader />
    <div className="mx-auto mt-8 max-w-2xl">{children}</div>
  </main>
);
