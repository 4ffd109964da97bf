import clsx from "clsx";
import {
  Bookmark,
  ChartNoAxesColumn,
  ChevronRight,
  CircleUserRound,
  Download,
  Eye,
  House,
  LifeBuoy,
  LogOut,
  type LucideIcon,
  MessageSquare,
  Settings,
  Shield,
  SquarePen,
} from "lucide-react";
import { useId } from "react";
import { type SurfacedFlag, surfaceFlag, useSessionFlags } from "~/lib/flags.ts";
import { type PagePath, pathTo } from "~/lib/navigation/pages.ts";
import { useSchoolFeed } from "~/lib/school/use-school-feed.ts";

export interface HubPartProps {
  /** Closes the sheet and navigates to the route. */
  onGo: (route: PagePath) => void;
}

interface HubLink {
  id: string;
  label: string;
  route: PagePath;
  flag?: SurfacedFlag;
}

const GROUPS: Record<string, HubLink[]> = {
  Study: [
    { id: "school", label: "My school", route: pathTo("myschool") },
    { id: "exam-setup", label: "Subjects and exams", route: pathTo("exam-track") },
    { id: "downloads", label: "My subjects", route: pathTo("subject-manager") },
    { id: "test-history", label: "Test history", route: pathTo("test-history") },
    { id: "quotes", label: "Saved quotes", route: pathTo("home/quotes"), flag: "voice_v2_enabled" },
  ],
  Circle: [
    { id: "circle-me", label: "My Circle profile", route: pathTo("circle/me"), flag: "circle_enabled" },
    { id: "circle-saved", label: "Saved posts", route: pathTo("circle/saved"), flag: "circle_enabled" },
    {
      id: "circle-privacy",
      label: "Sharing and privacy",
      route: pathTo("circle/privacy"),
      flag: "circle_enabled",
    },
  ],
  Account: [
    { id: "account", label: "Account and security", route: pathTo("settings", { section: "security" }) },
    { id: "settings", label: "Settings", route: pathTo("settings") },
  ],
  Help: [
    { id: "help", label: "Help and FAQ", route: pathTo("help") },
    { id: "feedback", label: "Support tickets", route: pathTo("tickets") },
  ],
};

const ICONS: Record<string, LucideIcon> = {
  school: House,
  "exam-setup": SquarePen,
  downloads: Download,
  "test-history": ChartNoAxesColumn,
  quotes: Bookmark,
  "circle-me": CircleUserRound,
  "circle-saved": Bookmark,
  "circle-privacy": Eye,
  account: Shield,
  settings: Settings,
  help: LifeBuoy,
  feedback: MessageSquare,
};

const LINK_STYLE = "flex min-h-11 w-full items-center gap-3.5 rounded-control px-4 text-left hover:bg-hover";

export function HubLinks({ onGo, onSignOut }: HubPartProps & { onSignOut: () => void }) {
  const flags = useSessionFlags();
  const { member: isMember } = useSchoolFeed().data;
  const isOpen = ({ id, flag }: HubLink) =>
    (id !== "school" || isMember) && (!flag || surfaceFlag(flag, flags));
  return (
    <>
      {Object.entries(GROUPS).map(([name, links]) => (
        <LinkGroup key={name} name={name} links={links.filter(isOpen)} onGo={onGo} />
      ))}
      <div className="border-t pt-2">
        <button type="button" className={clsx(LINK_STYLE, "text-destructive")} onClick={onSignOut}>
          <LogOut size={20} /> Sign out
        </button>
      </div>
    </>
  );
}

function LinkGroup({ name, links, onGo }: HubPartProps & { name: string; links: HubLink[] }) {
  const heading = useId();
  if (links.length === 0) return null;
  return (
    <nav aria-labelledby={heading}>
      <h3 id={heading} className="label px-4 pt-1 pb-0.5 text-muted-foreground">
        {name}
      </h3>
      {links.map(({ id, label, route }) => {
        const Icon = ICONS[id] ?? ChevronRight;
        return (
          <button key={id} type="button" className={LINK_STYLE} onClick={() => onGo(route)}>
            <Icon size={20} className="text-muted-foreground" /> {label}
          </button>
        );
      })}
    </nav>
  );
}
