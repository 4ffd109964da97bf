import { type AppNotification, notifications as rows } from "#common/api/notifications.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";
import type { Store } from "../store.ts";

const PAGE_SIZE = 10;

/** What every account finds in its inbox: one of each kind, and enough for a second page. */
const WELCOME: (Omit<AppNotification, "id" | "createdAt" | "read"> & { hoursAgo: number; read?: true })[] = [
  {
    hoursAgo: 2,
    title: "Biology has a new practical",
    body: "Four food tests, step by step, with what to write down for each.",
    route: "practice",
    routeParams: { subject: "Biology" },
  },
  {
    hoursAgo: 30,
    title: "The office is closed on Friday",
    body: "Support tickets are answered again on Monday. The application works as always.",
  },
  {
    hoursAgo: 75,
    read: true,
    title: "Your plan for the week is ready",
    body: "It begins with the topics that are fading.",
    route: "plan",
  },
  ...Array.from({ length: 9 }, (_, week) => ({
    hoursAgo: 24 * 7 * (week + 2),
    read: true as const,
    title: `Question of the week ${9 - week}`,
    body: "Answer it in Circle, and see how others went about it.",
    route: "circle",
  })),
];

/** Announcements, reminders and replies, newest first. */
export const notifications = ({ sessions, store }: Backend) =>
  answering(rows, {
    page({ query, context }) {
      const all = newestFirst(store, sessions.account(context).id);
      const from = all.findIndex(({ id }) => id === query.before) + 1;
      const page = all.slice(from, from + PAGE_SIZE);
      const hasMore = from + PAGE_SIZE < all.length;
      return { notifications: page, hasMore, cursor: (hasMore && page.at(-1)?.id) || null };
    },
    unreadCount({ context }) {
      const all = newestFirst(store, sessions.account(context).id);
      return { unreadCount: all.filter(({ read }) => !read).length };
    },
    markRead({ body: { ids }, context }) {
      const { id: owner } = sessions.account(context);
      for (const notification of newestFirst(store, owner))
        if (!ids || ids.includes(notification.id))
          inboxOf(store, owner).put(notification.id, { ...notification, read: true });
    },
  });

function newestFirst(store: Store, owner: string) {
  const inbox = inboxOf(store, owner);
  if (inbox.all().length === 0) {
    for (const [place, { hoursAgo, read = false, ...notification }] of WELCOME.entries()) {
      const id = `welcome-${place}`;
      const createdAt = new Date(Date.now() - hoursAgo * 3_600_000).toISOString();
      inbox.put(id, { ...notification, id, read, createdAt });
    }
  }
  return inbox.all().sort((one, other) => other.createdAt.localeCompare(one.createdAt));
}

const inboxOf = (store: Store, owner: string) => store.collection<AppNotification>("notifications", owner);
