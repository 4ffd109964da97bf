import * as z from "zod/mini";
import { get, list, maybe, post } from "./endpoint.ts";

export type AppNotification = z.output<typeof notification>;
export type NotificationPage = z.output<typeof page>;

const notification = z.object({
  id: z.string(),
  title: maybe(z.string(), ""),
  body: maybe(z.string(), ""),
  read: maybe(z.boolean(), false),
  createdAt: z.string(),
  /** The page that the notification opens. `id` is the lesson's, the post's or the ticket's. */
  route: maybe(z.string()),
  routeParams: maybe(z.object({ subject: z.optional(z.unknown()), id: z.optional(z.unknown()) })),
});

const page = z.object({
  notifications: list(notification),
  /** There are older ones. */
  hasMore: maybe(z.boolean(), false),
  /** Cursor of the next page. */
  cursor: maybe(z.nullable(z.string()), null),
});

/** Announcements, reminders and replies to the student. */
export const notifications = {
  page: get("/notifications", {
    quiet: true,
    query: z.object({ before: z.optional(z.string()) }),
    response: page,
  }),
  unreadCount: get("/notifications/unread-count", {
    quiet: true,
    response: z.object({ unreadCount: maybe(z.number(), 0) }),
  }),
  /** Without ids, marks all notifications. */
  markRead: post("/notifications/mark-read", {
    quiet: true,
    body: z.object({ ids: z.optional(z.array(z.string()).check(z.minLength(1))) }),
  }),
};
