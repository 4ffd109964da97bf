import { daysSince } from "#common/calendar-days.ts";
import apiClient from "../api/client.ts";

export interface AppNotification {
  id: string;
  title: string;
  body: string;
  read: boolean;
  createdAt: string;
  /** A key of `NOTIFICATION_ROUTES`. */
  route?: string;
  routeParams?: RouteParams;
}

export interface NotificationPage {
  notifications: AppNotification[];
  /** Older ones follow. */
  hasMore: boolean;
  /** Asks for the page after this one. */
  cursor: string | null;
}

interface RouteParams {
  subject?: unknown;
  id?: unknown;
}

/** Where the server's names for our pages lead. */
const NOTIFICATION_ROUTES = new Map<string, string | ((params: RouteParams) => string)>([
  ["home", "/"],
  ["notifications", "/?inbox=1"],
  ["streak", "/streak/"],
  ["plan", "/plan/"],
  ["learn", "/learn/"],
  ["tests", "/tests/"],
  ["mock", "/mock/"],
  ["notes", "/learn/v2/notes/"],
  ["flashcards", "/learn/v2/flashcards/"],
  ["journey", "/learn/"],
  ["circle", "/circle/"],
  ["downloads", "/subject-manager/"],
  ["practice", ({ subject }) => (subject ? `/tests/?subject=${encode(subject)}` : "/tests/")],
  ["lesson", ({ id }) => (id ? `/learn/v2/lesson/?id=${encode(id)}` : "/learn/")],
]);

/** The page that a notification points to; nothing when it only tells something. */
export function addressOf({ route, routeParams }: AppNotification) {
  const address = NOTIFICATION_ROUTES.get(route ?? "");
  return typeof address === "function" ? address(routeParams ?? {}) : address;
}

/** Fails when the server can't be reached or refuses. */
export async function fetchNotifications(cursor?: string | null): Promise<NotificationPage> {
  const older = cursor ? `?before=${encodeURIComponent(cursor)}` : "";
  const { data } = await apiClient.get<Partial<NotificationPage> | null>(`/notifications${older}`, QUIETLY);
  const { notifications = [], hasMore = false, cursor: next = null } = data ?? {};
  return { notifications, hasMore, cursor: next };
}

export async function fetchUnreadCount() {
  try {
    const { data } = await apiClient.get<{ unreadCount?: number }>("/notifications/unread-count", QUIETLY);
    return data?.unreadCount ?? 0;
  } catch {
    return 0;
  }
}

/** Without ids, every notification of the account. The next count puts a failure right. */
export async function markNotificationsRead(ids: string[] = []) {
  try {
    await apiClient.post("/notifications/mark-read", ids.length > 0 ? { ids } : {}, QUIETLY);
  } catch {}
}

/** The time today, then the day in fewer and fewer words. */
export function notificationTime(createdAt: string, now = Date.now()) {
  const created = new Date(createdAt);
  const days = daysSince(createdAt, now);
  if (days < 1) return created.toLocaleTimeString([], { hour: "numeric", minute: "2-digit" });
  if (days === 1) return "Yesterday";
  if (days < 7) return created.toLocaleDateString([], { weekday: "long" });
  return created.toLocaleDateString([], { day: "numeric", month: "short" });
}

const QUIETLY = { skipAuthRedirect: true };
const encode = (value: unknown) => encodeURIComponent(String(value));
