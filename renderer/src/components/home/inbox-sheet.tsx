import clsx from "clsx";
import { Action } from "~/components/action.tsx";
import { Group, RowSkeleton, StatePanel } from "~/components/page-kit.tsx";
import { Sheet } from "~/components/sheet.tsx";
import {
  type AppNotification,
  addressOf,
  markNotificationsRead,
  notificationTime,
} from "~/lib/home/notifications.ts";
import { useInbox } from "~/lib/home/use-inbox.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";

interface InboxSheetProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** Called with the number of notifications that the student has just read. */
  onRead: (count: number) => void;
}

export function InboxSheet({ open, onOpenChange, onRead }: InboxSheetProps) {
  const { notifications, hasFailed, load, loadOlder, markRead } = useInbox(open);
  const navigate = useNavigate();
  const unread = (notifications ?? []).filter(({ read }) => !read);

  function openNotification(notification: AppNotification) {
    if (!notification.read) {
      void markNotificationsRead([notification.id]);
      onRead(1);
      markRead([notification.id]);
    }
    const address = addressOf(notification);
    if (!address) return;
    onOpenChange(false);
    navigate(address);
  }
  function readAll() {
    void markNotificationsRead();
    onRead(unread.length);
    markRead(unread.map(({ id }) => id));
  }
  return (
    <Sheet
      wide
      open={open}
      onOpenChange={onOpenChange}
      title="Notifications"
      footer={
        unread.length > 0 && (
          <Action kind="secondary" className="w-full" onClick={readAll}>
            Mark all as read
          </Action>
        )
      }
    >
      {!notifications ? (
        hasFailed ? (
          <StatePanel
            inline
            kind="offline"
            title="Notifications could not be loaded"
            actionLabel="Try again"
            onAction={load}
          />
        ) : (
          <RowSkeleton rows={4} />
        )
      ) : notifications.length === 0 ? (
        <StatePanel
          inline
          kind="empty"
          title="Nothing here yet"
          description="Announcements, reminders and replies to your support tickets arrive here."
        />
      ) : (
        <>
          <Group label="Notifications">
            {notifications.map((notification) => (
              <Notification
                key={notification.id}
                notification={notification}
                onOpen={() => openNotification(notification)}
              />
            ))}
          </Group>
          {loadOlder && (
            <Action kind="quiet" className="mt-2 w-full" onClick={() => loadOlder()}>
              Show older
            </Action>
          )}
        </>
      )}
    </Sheet>
  );
}

interface NotificationProps {
  notification: AppNotification;
  onOpen: () => void;
}

const Notification = ({ notification: { title, body, read, createdAt }, onOpen }: NotificationProps) => (
  <button type="button" className="row items-start" onClick={onOpen}>
    <i
      className={clsx(
        "mt-1.5 size-2.5 flex-none rounded-full border",
        read ? "border-input" : "border-primary bg-primary",
      )}
    />
    <span className="min-w-0 flex-1">
      <span className={clsx("block", !read && "strong")}>
        {title}
        {!read && <span className="sr-only"> (unread)</span>}
      </span>
      <span className="note block">{body}</span>
    </span>
    <span className="note">{notificationTime(createdAt)}</span>
  </button>
);
