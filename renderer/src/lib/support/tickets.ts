import { type NewTicketRequest, type SupportTicket, support } from "#common/api/support.ts";
import { call } from "../api/call.ts";
import { ApiError } from "../api/client.ts";
import { apiErrorText } from "../api/error-text.ts";
import { bridge } from "../bridge.ts";
import { isSignedIn } from "../session/session.ts";
import { attachmentOf } from "./attachment.ts";

/** Only an answer that says so itself is a good one; every other fails with a sentence. */
async function ticketRequest<Answer extends { success: boolean; error?: string | undefined }>(
  answering: Promise<Answer>,
  fallback: string,
) {
  const answer = await answering.catch((failure) => {
    throw new Error(apiErrorText(failure, fallback), { cause: failure });
  });
  if (!answer.success) throw new Error(answer.error || fallback);
  return answer;
}

/** Null when nobody is signed in, or not any longer. */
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

/** What the student says about it; the rest is what the support team needs to know of this computer. */
type Report = Pick<NewTicketRequest, "subject" | "message" | "categoryId">;

/** Answers the new ticket's id, and the names of those files that it lacks. */
export async function createTicket(report: Report, files: File[]) {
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
  const { ticket } = await ticketRequest(call(support.create, { body }), "Failed to submit ticket");
  if (!ticket) throw new Error("Failed to submit ticket");
  const id = String(ticket.id);
  const unsent: string[] = [];
  // One after the other: side by side on a slow line, none of them might arrive.
  for (const file of files) {
    try {
      await call(support.attach, { params: { id }, body: await attachmentOf(file) });
    } catch {
      unsent.push(file.name);
    }
  }
  return { id, unsent };
}

export const osInfo = () => navigator.platform || "unknown";
