import { type AppNotification, type NotificationPage, notifications } from "#common/api/notifications.ts";
import { daysSince } from "#common/calendar-days.ts";
import { dateText, dayAndMonth, timeOfDay } from "#common/dates-and-numbers.ts";
import { call } from "../api/call.ts";
import { type PagePath, pathTo } from "../navigation/pages.ts";

export type { AppNotification, NotificationPage };

type RouteParams = NonNullable<AppNotification["routeParams"]>;

/** Where the server's names for our pages lead. */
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
  ["circle", () => pathTo("circle")],
  ["downloads", () => pathTo("subject-manager")],
  ["practice", ({ subject }) => pathTo("tests", { subject: text(subject) })],
  ["lesson", ({ id }) => (id ? pathTo("learn/v2/lesson", { id: text(id) }) : pathTo("learn"))],
]);

/** The page that a notification points to; nothing when it only tells something. */
export const addressOf = ({ route, routeParams }: AppNotification) =>
  NOTIFICATION_ROUTES.get(route ?? "")?.(routeParams ?? {});

/** Fails when the server can't be reached or refuses. */
export const fetchNotifications = (cursor?: string | null): Promise<NotificationPage> =>
  call(notifications.page, { query: { before: cursor ?? undefined } });

export async function fetchUnreadCount() {
  try {
    return (await call(notifications.unreadCount)).unreadCount;
  } catch {
    return 0;
  }
}

/** Without ids, every notification of the account. The next count puts a failure right. */
export async function markNotificationsRead(ids: string[] = []) {
  try {
    await call(notifications.markRead, { body: ids.length > 0 ? { ids } : {} });
  } catch {}
}

/** The time today, then the day in fewer and fewer words. */
export function notificationTime(createdAt: string, now = Date.now()) {
  const created = new Date(createdAt);
  const days = daysSince(createdAt, now);
  if (days < 1) return timeOfDay(created);
  if (days === 1) return "Yesterday";
  if (days < 7) return dateText(created, { weekday: "long" });
  return dayAndMonth(created);
}

const text = (value: unknown) => (value ? String(value) : null);
