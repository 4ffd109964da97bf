import { isRecord } from "#common/is-record.ts";
import { UNREAD_REPLIES_PATH } from "#common/settings.ts";
import { bridge } from "~/lib/bridge.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { VorovaduZuz } from "../../services/apiClient.ts";

const CHECK_MS = 90_000;

/** Tells of each new answer of the support team, for as long as the page lives. */
export function pollSupportNotifications() {
  /** Replies from before this page are no news. */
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

/** Null when nothing is known: signed out, offline, or refused. None of these is worth a word. */
async function unreadReplies() {
  if (!isSignedIn()) return null;
  const { ok, data } = await VorovaduZuz.apiFetch(UNREAD_REPLIES_PATH);
  if (!ok || !isRecord(data)) return null;
  return typeof data.unreadCount === "number" ? data.unreadCount : 0;
}
