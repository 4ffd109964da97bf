import { useEffect, useState } from "react";
import { isSignedIn } from "../session.ts";
import { fetchUnreadCount } from "./notifications.ts";

const POLL_MS = 120_000;

/** The count, and how to lower it by notifications that were read here. */
export function useUnreadCount() {
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (!isSignedIn()) return;
    let isShown = true;
    const update = () => void fetchUnreadCount().then((fresh) => isShown && setCount(fresh));
    update();
    const timer = setInterval(update, POLL_MS);
    window.addEventListener("focus", update);
    return () => {
      isShown = false;
      clearInterval(timer);
      window.removeEventListener("focus", update);
    };
  }, []);
  const markRead = (read: number) => setCount((unread) => Math.max(0, unread - read));
  return [count, markRead] as const;
}
