import clsx from "clsx";
import { Bell, Flame } from "lucide-react";
import { useEffect, useState } from "react";
import { useLocation } from "react-router";
import { Pressable, type PressableProps } from "~/components/pressable.tsx";
import { computeStreak } from "~/lib/home/dashboard-stats.ts";
import { syncStateLabel } from "~/lib/home/sync-view.ts";
import { useSyncView } from "~/lib/home/use-sync-view.ts";
import { useUnreadCount } from "~/lib/home/use-unread-count.ts";
import { useXp } from "~/lib/home/use-xp.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useStudyHistory } from "~/lib/practice/history/use-study-history.ts";
import { useToday } from "~/lib/use-clock.ts";
import { shortCount } from "~/lib/words/short-count.ts";
import { InboxSheet } from "./inbox-sheet.tsx";
import { SyncIcon, SyncSheet } from "./sync-sheet.tsx";
import { XpSheet } from "./xp-sheet.tsx";

type OpenSheet = "xp" | "sync" | "inbox" | null;

/** Streak, XP, notifications and sync status. Each pill opens its details. */
export function HomeStatusPills() {
  const streak = computeStreak(useStudyHistory(), useToday());
  const xp = useXp();
  const view = useSyncView();
  const [unread, markRead] = useUnreadCount();
  const [sheet, setSheet] = useState<OpenSheet>(null);
  const { search, key: visit } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `visit` opens the inbox again if a link leads to the current URL
  useEffect(() => {
    if (new URLSearchParams(search).get("inbox") === "1") setSheet("inbox");
  }, [search, visit]);

  const close = () => setSheet(null);
  return (
    <>
      <div className="home-status">
        <StatusPill href={pathTo("streak")} aria-label={`${streak} day study streak`}>
          <Flame size={18} className="fill-lamp text-warning-border" />
          <b>{shortCount(streak)}</b>
        </StatusPill>
        <StatusPill aria-label={`${xp} XP`} onClick={() => setSheet("xp")}>
          <span className="text-sm text-muted-foreground">XP</span>
          <b>{shortCount(xp)}</b>
        </StatusPill>
        <StatusPill
          round
          aria-label={unread > 0 ? `Notifications, ${unread} unread` : "Notifications"}
          onClick={() => setSheet("inbox")}
        >
          <Bell size={19} />
          {unread > 0 && <i className="status-dot" />}
        </StatusPill>
        <StatusPill
          round
          aria-label={`Sync: ${syncStateLabel(view.state, view.waiting)}`}
          onClick={() => setSheet("sync")}
        >
          <SyncIcon state={view.state} />
          {view.waiting > 0 && <i className="status-badge">{view.waiting > 9 ? "9+" : view.waiting}</i>}
        </StatusPill>
      </div>
      <XpSheet open={sheet === "xp"} onOpenChange={close} xp={xp} />
      <SyncSheet open={sheet === "sync"} onOpenChange={close} view={view} />
      <InboxSheet open={sheet === "inbox"} onOpenChange={close} onRead={markRead} />
    </>
  );
}

const StatusPill = ({ round, ...props }: PressableProps & { round?: boolean }) => (
  <Pressable className={clsx("chip status-pill", round && "round")} {...props} />
);
