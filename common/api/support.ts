import * as z from "zod/mini";
import { UNREAD_REPLIES_PATH } from "../settings.ts";
import { get, opaqueId as id, list, maybe, post } from "./endpoint.ts";

const ticket = z.object({
  id,
  ticket_number: maybe(z.string(), ""),
  /** One of those in `lib/support/ticket-status.ts`, or one that a newer server knows. */
  status: maybe(z.string(), "open"),
  subject: maybe(z.string(), ""),
  category_name: maybe(z.string(), ""),
  updated_at: maybe(z.string(), ""),
  /** One to five stars; 0 if the ticket isn't rated. */
  rating: maybe(z.number(), 0),
});

const message = z.object({
  /** "user", "admin" or "system". */
  sender_type: maybe(z.string(), "user"),
  body: maybe(z.string(), ""),
  created_at: maybe(z.string(), ""),
});

const attachment = z.object({ url: z.string(), filename: maybe(z.string(), "") });

const done = { success: maybe(z.boolean(), false), error: maybe(z.string()) };

export type SupportTicket = z.output<typeof ticket>;
export type TicketMessage = z.output<typeof message>;
export type NewTicketRequest = z.input<typeof newTicket>;

const newTicket = z.object({
  subject: z.string().check(z.minLength(1)),
  message: z.string().check(z.minLength(1)),
  categoryId: z.nullable(id),
  platform: z.literal("desktop"),
  appVersion: z.string(),
  osInfo: z.string(),
  deviceInfo: z.object({ userAgent: z.string() }),
  currentScreen: z.string(),
});

/** Support tickets and their messages. */
export const support = {
  categories: get("/support/categories", {
    quiet: true,
    response: z.object({ categories: list(z.object({ id, name: z.string() })) }),
  }),
  tickets: get("/support/tickets", { quiet: true, response: z.object({ ...done, tickets: list(ticket) }) }),
  create: post("/support/tickets", {
    quiet: true,
    body: newTicket,
    response: z.object({ ...done, ticket: maybe(z.object({ id })) }),
  }),
  ticket: get("/support/tickets/:id", {
    quiet: true,
    response: z.object({
      ...done,
      ticket: maybe(ticket),
      attachments: list(attachment),
      messages: list(message),
    }),
  }),
  attach: post("/support/tickets/:id/attachments", {
    quiet: true,
    isLarge: true,
    /** `data` is the whole file as a data URL. */
    body: z.object({ filename: z.string(), data: z.string(), mimeType: z.string() }),
  }),
  reply: post("/support/tickets/:id/messages", {
    quiet: true,
    body: z.object({ body: z.string().check(z.minLength(1)) }),
    response: z.object(done),
  }),
  rate: post("/support/tickets/:id/rate", {
    quiet: true,
    body: z.object({ rating: z.number().check(z.gte(1), z.lte(5)) }),
  }),
  /** The number of unread replies of the support team. */
  unreadReplies: get(UNREAD_REPLIES_PATH, {
    quiet: true,
    response: z.object({ unreadCount: maybe(z.number(), 0) }),
  }),
  reopen: post("/support/tickets/:id/reopen", { quiet: true }),
};
