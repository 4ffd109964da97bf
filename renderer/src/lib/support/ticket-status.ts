const TICKET_STATUS_LABELS = {
  new: { label: "New", tone: "blue" },
  open: { label: "Open", tone: "warm" },
  in_progress: { label: "In Progress", tone: "blue" },
  waiting_for_user: { label: "Waiting on you", tone: "lamp" },
  escalated: { label: "Escalated", tone: "wrong" },
  resolved: { label: "Resolved", tone: "right" },
  closed: { label: "Closed", tone: "plain" },
} as const;

type TicketStatus = keyof typeof TICKET_STATUS_LABELS;

/** Unknown statuses of newer servers are shown as they are. */
export const statusChip = (status: string) =>
  Object.hasOwn(TICKET_STATUS_LABELS, status)
    ? TICKET_STATUS_LABELS[status as TicketStatus]
    : { label: status, tone: TICKET_STATUS_LABELS.open.tone };

export const isClosed = (status: string) => status === "resolved" || status === "closed";
