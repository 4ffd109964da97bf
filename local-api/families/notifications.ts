import { type AppNotification, notifications as endpoints } from "#common/api/notifications.ts";
import type { Account } from "../accounts.ts";
import type { Backend } from "../backend.ts";
import { postId } from "../circle/written-circle.ts";
import { routesFor } from "../routes.ts";
import { STUDENT } from "../seed.ts";
import type { Store } from "../store.ts";
import { worldAsOf } from "../world.ts";

const PAGE_SIZE = 10;

/** Announcements, reminders and replies, newest first. The test student has some from the start. */
export const notifications = ({ sessions, store }: Backend) =>
  routesFor(endpoints, {
    page({ query, context }) {
      const all = newestFirst(store, sessions.account(context));
      const from = all.findIndex(({ id }) => id === query.before) + 1;
      const page = all.slice(from, from + PAGE_SIZE);
      const hasMore = from + PAGE_SIZE < all.length;
      return { notifications: page, hasMore, cursor: (hasMore && page.at(-1)?.id) || null };
    },
    unreadCount({ context }) {
      const all = newestFirst(store, sessions.account(context));
      return { unreadCount: all.filter(({ read }) => !read).length };
    },
    markRead({ body: { ids }, context }) {
      const account = sessions.account(context);
      for (const notification of newestFirst(store, account))
        if (!ids || ids.includes(notification.id))
          inboxOf(store, account.id).put(notification.id, { ...notification, read: true });
    },
  });

function newestFirst(store: Store, { id: owner, email }: Account) {
  const inbox = inboxOf(store, owner);
  if (email === STUDENT.email && !inbox.get("written-0")) {
    const written = worldAsOf<Omit<AppNotification, "id">[]>(store, "notifications");
    for (const [place, notification] of written.entries()) {
      const { route, routeParams } = notification;
      const id = `written-${place}`;
      const isAboutPost = route === "circle" && routeParams?.id;
      inbox.put(id, {
        id,
        ...notification,
        routeParams: isAboutPost ? { id: postId(String(routeParams.id)) } : routeParams,
      });
    }
  }
  return inbox.all().sort((one, other) => other.createdAt.localeCompare(one.createdAt));
}

export const inboxOf = (store: Store, owner: string) =>
  store.collection<AppNotification>("notifications", owner);
