import {
  BookOpen,
  CalendarCheck,
  ChartNoAxesColumn,
  FileText,
  LayoutDashboard,
  type LucideIcon,
  PanelLeftClose,
  PanelLeftOpen,
  Settings,
  Sparkles,
  Users,
} from "lucide-react";
import { type MouseEvent, useLayoutEffect, useRef, useSyncExternalStore } from "react";
import { IconButton } from "~/components/icon-button.tsx";
import { Link } from "~/components/link.tsx";
import { Hint } from "~/components/tooltip.tsx";
import { useSurfaceFlag } from "~/lib/flags.ts";
import { pages, pathTo, type RailKey } from "~/lib/navigation/pages.ts";
import { useUiStore } from "~/lib/use-ui-store.ts";
import { ProfileEntry } from "./profile-entry.tsx";
import { SyncStatus } from "./sync-status.tsx";

interface Entry {
  key: RailKey;
  page: "home" | "plan" | "learn" | "tests" | "circle" | "review" | "ai-tutor" | "settings";
  icon: LucideIcon;
}

const STUDY: Entry[] = [
  { key: "home", page: "home", icon: LayoutDashboard },
  { key: "plan", page: "plan", icon: CalendarCheck },
  { key: "learn", page: "learn", icon: BookOpen },
  { key: "tests", page: "tests", icon: FileText },
];
const CIRCLE: Entry = { key: "circle", page: "circle", icon: Users };
const MORE: Entry[] = [
  { key: "review", page: "review", icon: ChartNoAxesColumn },
  { key: "ai", page: "ai-tutor", icon: Sparkles },
];
const SETTINGS: Entry = { key: "settings", page: "settings", icon: Settings };

export function Sidebar({ activePage = "home" }: { activePage?: RailKey }) {
  const rail = useRef<HTMLElement>(null);
  const hasCircle = useSurfaceFlag("circle_enabled");
  const isNarrow = useIsNarrow();
  const isChosen = useUiStore((state) => state.sidebarCollapsed);
  const choose = useUiStore((state) => state.setSidebarCollapsed);
  const isCollapsed = isChosen || isNarrow;

  useLayoutEffect(() => {
    document.documentElement.style.setProperty("--vz-rail", isCollapsed ? "76px" : "216px");
  }, [isCollapsed]);

  // Enables the rail's animation only after the first layout, so that the page doesn't move when it opens.
  useLayoutEffect(() => {
    if (rail.current?.offsetWidth) rail.current.dataset.steady = "";
  }, []);

  const toggle = (press: MouseEvent) => {
    choose(!isChosen);
    // The button is replaced by its counterpart, which gets the focus if the student used the keyboard.
    if (press.detail === 0) {
      requestAnimationFrame(() => rail.current?.querySelector<HTMLElement>(".toggle")?.focus());
    }
  };

  const list = (name: string, entries: Entry[]) => (
    <ul aria-label={name}>
      {entries.map((entry) => (
        <li key={entry.key}>
          <RailLink entry={entry} isCollapsed={isCollapsed} isCurrent={entry.key === activePage} />
        </li>
      ))}
    </ul>
  );

  return (
    <nav ref={rail} aria-label="Main" data-rail="" data-collapsed={isCollapsed} className="rail">
      <header>
        <HomeLink isCollapsed={isCollapsed} />
        {!isCollapsed && (
          <IconButton icon={PanelLeftClose} label="Collapse sidebar" className="toggle" onClick={toggle} />
        )}
      </header>
      <div className="rail-lists">
        {list("Study", hasCircle ? [...STUDY, CIRCLE] : STUDY)}
        <hr />
        {list("More", MORE)}
      </div>
      <SyncStatus collapsed={isCollapsed} />
      {isChosen && !isNarrow && (
        <IconButton icon={PanelLeftOpen} label="Expand sidebar" className="toggle" onClick={toggle} />
      )}
      <RailLink entry={SETTINGS} isCollapsed={isCollapsed} isCurrent={activePage === "settings"} />
      <hr />
      <ProfileEntry isCollapsed={isCollapsed} isCurrent={activePage === "profile"} />
    </nav>
  );
}

/** In a narrower window the rail is always collapsed to leave more space for the page. */
const NARROW_BELOW = 1120;

const useIsNarrow = () => useSyncExternalStore(onResize, () => window.innerWidth < NARROW_BELOW);

function onResize(changed: () => void) {
  window.addEventListener("resize", changed);
  return () => window.removeEventListener("resize", changed);
}

/**
 * Shows the logo if the page kit is enabled, otherwise an icon and the name. The logo's filter is written out, because
 * Tailwind's `invert` has no effect before Chromium 119.
 */
const HomeLink = ({ isCollapsed }: { isCollapsed: boolean }) => (
  <Link to={pathTo("home")} aria-label="Vazuzevu home">
    {isCollapsed ? (
      <img src="/images/mark.png" alt="" className="not-kit:hidden size-10" />
    ) : (
      <img
        src="/images/logo.png"
        alt=""
        className="not-kit:hidden h-11 dark:filter-[brightness(0)_invert(1)]"
      />
    )}
    <span className="lead flex h-11 items-center gap-2.5 kit:hidden">
      <span className="grid size-10 place-items-center rounded-xl border bg-white">
        <img src="/images/mark.png" alt="Vazuzevu" className="size-8" />
      </span>
      {!isCollapsed && "Vazuzevu"}
    </span>
  </Link>
);

interface RailLinkProps {
  entry: Entry;
  isCollapsed: boolean;
  isCurrent: boolean;
}

function RailLink({ entry: { page, icon: Icon }, isCollapsed, isCurrent }: RailLinkProps) {
  const { label } = pages[page];
  const link = (
    <Link
      to={pathTo(page)}
      aria-label={label}
      aria-current={isCurrent ? "page" : undefined}
      className="rail-entry"
    >
      <Icon size={21} />
      {!isCollapsed && label}
    </Link>
  );
  if (!isCollapsed) return link;
  return (
    <Hint text={label} side="right">
      {link}
    </Hint>
  );
}
