import { type NewTicketRequest, type SupportTicket, support } from "#common/api/support.ts";
import { call, UNREADABLE } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { apiErrorText } from "../api/error-text.ts";
import { bridge } from "../bridge.ts";
import { sendExactlyOnce, type Unconfirmed } from "../circle/send-exactly-once.ts";
import { isSignedIn } from "../session/session.ts";
import { attachmentOf } from "./attachment.ts";

/** Rejects with a message unless the response says `success`. */
async function ticketRequest<Answer extends { success: boolean; error?: string | undefined }>(
  answering: Promise<Answer>,
  fallback: string,
) {
  const answer = await answering.catch((failure) => {
    throw new Error(unanswered(failure) ?? apiErrorText(failure, fallback), { cause: failure });
  });
  if (!answer.success) throw new Error(answer.error || fallback);
  return answer;
}

/** Without a usable response, says whether the connection or the server is at fault. */
function unanswered(failure: unknown) {
  if (!(failure instanceof ApiError && failure.isNetworkError)) return undefined;
  return failure.isGarbled ? UNREADABLE : failure.message;
}

/** Returns null if the student isn't signed in. */
export async function listTickets(): Promise<SupportTicket[] | null> {
  if (!isSignedIn()) return null;
  try {
    return (await ticketRequest(call(support.tickets), "Failed to load tickets")).tickets;
  } catch (failure) {
    const { cause } = failure as Error;
    if (cause instanceof ApiError && (cause.status === 401 || cause.status === 403)) return null;
    throw failure;
  }
}

export async function openTicket(id: string) {
  const opened = await ticketRequest(call(support.ticket, { params: { id } }), "Failed to load ticket");
  const { ticket, attachments, messages } = opened;
  if (!ticket) throw new Error("Failed to load ticket");
  return { ...ticket, attachments, messages };
}

export type OpenTicket = Awaited<ReturnType<typeof openTicket>>;

export const replyTo = (id: string, body: string) =>
  ticketRequest(call(support.reply, { params: { id }, body: { body } }), "Failed to send reply");

export const rateTicket = (id: string, rating: number) =>
  call(support.rate, { params: { id }, body: { rating } });

export const reopenTicket = (id: string) => call(support.reopen, { params: { id } });

export const supportCategories = async () => (await call(support.categories)).categories;

/** The student's part of the ticket; information about the computer is added. */
export type TicketDraft = Pick<NewTicketRequest, "subject" | "message" | "categoryId">;

/** Recognises a ticket that was sent before. The legacy pages can't, as they keep no drafts. */
interface Earlier {
  unconfirmed?: Unconfirmed;
  remember: (sending: Unconfirmed) => void;
}

/** Creates a ticket, and returns its id with the names of files that couldn't be attached. */
export async function createTicket(report: TicketDraft, files: File[], earlier?: Earlier) {
  const { id } = await ticketRequest(submit(report, earlier), "Failed to submit ticket");
  const unsent: string[] = [];
  // One after the other, as parallel uploads could all time out on a slow connection.
  for (const file of files) {
    try {
      await call(support.attach, { params: { id }, body: await attachmentOf(file) });
    } catch {
      unsent.push(file.name);
    }
  }
  return { id, unsent };
}

async function submit(report: TicketDraft, earlier?: Earlier) {
  const appVersion = await bridge()
    ?.getAppVersion()
    .catch(() => "");
  const body: NewTicketRequest = {
    ...report,
    platform: "desktop",
    appVersion: appVersion || "1.0.0",
    osInfo: osInfo(),
    deviceInfo: { userAgent: navigator.userAgent },
    currentScreen: "profile/support-center/new-ticket",
  };
  let refusal: string | undefined;
  async function send() {
    const { ticket, error } = await call(support.create, { body });
    refusal = error;
    return ticket && String(ticket.id);
  }
  const sending = earlier && {
    ...earlier,
    words: report,
    known: async () => (await ticketsAbout()).map(({ id }) => id),
    send,
    alike: () => ticketsAbout(report.subject),
  };
  const id = (await (sending ? sendExactlyOnce(sending) : send())) ?? "";
  return { success: id !== "", error: refusal, id };
}

async function ticketsAbout(subject?: string) {
  const { tickets } = await call(support.tickets);
  return tickets
    .filter((ticket) => subject === undefined || ticket.subject === subject)
    .map(({ id, updated_at }) => ({ id: String(id), createdAt: updated_at }));
}

export const osInfo = () => navigator.platform || "unknown";
