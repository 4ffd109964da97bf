import { isRecord } from "#common/is-record.ts";
import { UNREAD_REPLIES_PATH } from "#common/settings.ts";
import { bridge } from "~/lib/bridge.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { VorovaduZuz } from "../../services/apiClient.ts";

const CHECK_MS = 90_000;

/** Shows a desktop notification if the support team has replied, as long as the page is open. */
export function pollSupportNotifications() {
  /** Null until the first check: replies that were unread before aren't announced. */
  let last: number | null = null;
  const check = async () => {
    const count = await unreadReplies();
    if (count === null) return;
    if (last !== null && count > last) {
      const body = "You have a new reply on a support ticket.";
      void bridge()?.notify({ title: "Vazuzevu Support", body });
    }
    last = count;
  };
  void check();
  return setInterval(check, CHECK_MS);
}

/** Returns null if signed out, offline or refused. These pages don't report such failures. */
async function unreadReplies() {
  if (!isSignedIn()) return null;
  const { ok, data } = await VorovaduZuz.apiFetch(UNREAD_REPLIES_PATH);
  if (!ok || !isRecord(data)) return null;
  return typeof data.unreadCount === "number" ? data.unreadCount : 0;
}
