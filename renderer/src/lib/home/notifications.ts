import { type AppNotification, type NotificationPage, notifications } from "#common/api/notifications.ts";
import { daysSince } from "#common/calendar-days.ts";
import { dateText, dayAndMonth, timeOfDay } from "#common/dates-and-numbers.ts";
import { call } from "../api/call.ts";
import { type PagePath, pathTo } from "../navigation/pages.ts";

export type { AppNotification, NotificationPage };

type RouteParams = NonNullable<AppNotification["routeParams"]>;

/** Maps the server's page names to our pages. */
const NOTIFICATION_ROUTES = new Map<string, (params: RouteParams) => PagePath>([
  ["home", () => pathTo("home")],
  ["notifications", () => pathTo("home", { inbox: 1 })],
  ["streak", () => pathTo("streak")],
  ["plan", () => pathTo("plan")],
  ["learn", () => pathTo("learn")],
  ["tests", () => pathTo("tests")],
  ["mock", () => pathTo("mock")],
  ["notes", () => pathTo("learn/v2/notes")],
  ["flashcards", () => pathTo("learn/v2/flashcards")],
  ["journey", () => pathTo("learn")],
  ["circle", ({ id }) => (id ? pathTo("circle/post", { id: text(id) }) : pathTo("circle"))],
  ["ticket", ({ id }) => (id ? pathTo("ticket", { id: text(id) }) : pathTo("tickets"))],
  ["downloads", () => pathTo("subject-manager")],
  ["practice", ({ subject }) => pathTo("tests", { subject: text(subject) })],
  ["lesson", ({ id }) => (id ? pathTo("learn/v2/lesson", { id: text(id) }) : pathTo("learn"))],
]);

/** Returns the page that a notification opens, or undefined if it has none. */
export const addressOf = ({ route, routeParams }: AppNotification) =>
  NOTIFICATION_ROUTES.get(route ?? "")?.(routeParams ?? {});

/** Throws if the server can't be reached or refuses. */
export const fetchNotifications = (cursor?: string | null): Promise<NotificationPage> =>
  call(notifications.page, { query: { before: cursor ?? undefined } });

export async function fetchUnreadCount() {
  try {
    return (await call(notifications.unreadCount)).unreadCount;
  } catch {
    return 0;
  }
}

/** Marks these notifications as read, or all without ids. Ignores a failure, as the next count corrects it. */
export async function markNotificationsRead(ids: string[] = []) {
  try {
    await call(notifications.markRead, { body: ids.length > 0 ? { ids } : {} });
  } catch {}
}

/** Returns the time for today's notifications, then "Yesterday", the weekday, or the date. */
export function notificationTime(createdAt: string, now = Date.now()) {
  const created = new Date(createdAt);
  const days = daysSince(createdAt, now);
  if (days < 1) return timeOfDay(created);
  if (days === 1) return "Yesterday";
  if (days < 7) return dateText(created, { weekday: "long" });
  return dayAndMonth(created);
}

const text = (value: unknown) => (value ? String(value) : null);
