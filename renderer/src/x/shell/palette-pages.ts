import {
  Archive,
  Bookmark,
  BookOpen,
  BookOpenText,
  CalendarCheck,
  ChartColumn,
  ChartNoAxesColumn,
  CircleUserRound,
  Copy,
  Download,
  FileText,
  Flame,
  FlaskConical,
  GraduationCap,
  Inbox,
  Layers,
  LayoutDashboard,
  LifeBuoy,
  ListTree,
  type LucideIcon,
  Map as MapIcon,
  MessageSquare,
  PenLine,
  Play,
  Quote,
  RefreshCw,
  RotateCcw,
  School,
  Search,
  Settings,
  SlidersHorizontal,
  Sparkles,
  StickyNote,
  Timer,
  User,
  Users,
  Video,
  WandSparkles,
  Zap,
} from "lucide-react";
import { type FeatureFlags, gateAllows, surfaceFlag, syllabusLive } from "~/lib/flags.ts";
import { type PageName, type PagePath, type PageRow, pages, pathTo } from "~/lib/navigation/pages.ts";

/** The pages with a label. The compiler requires an icon for each of them below. */
type PalettePageName = {
  [Name in PageName]: (typeof pages)[Name] extends { label: string } ? Name : never;
}[PageName];

const ICONS: Record<PalettePageName, LucideIcon> = {
  home: LayoutDashboard,
  plan: CalendarCheck,
  "study-plan": SlidersHorizontal,
  learn: BookOpen,
  lessons: GraduationCap,
  notes: StickyNote,
  videos: Video,
  flashcards: Layers,
  syllabus: MapIcon,
  explainer: Zap,
  practicals: FlaskConical,
  tests: FileText,
  "test-setup": SlidersHorizontal,
  mock: Timer,
  papers: FileText,
  "past-papers": Archive,
  theory: PenLine,
  "generate-test": WandSparkles,
  "mistake-bank": RotateCcw,
  "daily-challenge": CalendarCheck,
  review: ChartNoAxesColumn,
  "test-history": ChartColumn,
  "ai-tutor": Sparkles,
  streak: Flame,
  profile: CircleUserRound,
  myschool: School,
  "subject-manager": Download,
  settings: Settings,
  help: LifeBuoy,
  "new-ticket": MessageSquare,
  tickets: Inbox,
  "learn/v2": BookOpenText,
  "learn/v2/flashcards": Layers,
  "learn/v2/stream": Copy,
  "learn/v2/notes": FileText,
  "learn/v2/explain": Play,
  "learn/v2/revision": ListTree,
  "learn/v2/review": RefreshCw,
  "learn/v2/search": Search,
  "home/quotes": Quote,
  circle: Users,
  "circle/new": PenLine,
  "circle/search": Search,
  "circle/hubs": ListTree,
  "circle/groups": Users,
  "circle/saved": Bookmark,
  "circle/me": User,
};

export interface PalettePage {
  label: string;
  /** Also identifies the page in the list of recent pages and in shortcuts. */
  path: PagePath;
  icon: LucideIcon;
  /** Extra search terms, not displayed. */
  keywords?: readonly string[];
}

const palettePage = (name: PalettePageName): PalettePage => ({
  ...pages[name],
  path: pathTo(name),
  icon: ICONS[name],
});

const listed = (Object.keys(pages) as PageName[]).filter((name): name is PalettePageName => name in ICONS);

/** The pages that the palette offers to every student, in display order. */
const PALETTE_PAGES = listed.filter((name) => !("gate" in pages[name])).map(palettePage);

/** Returns the pages that a student's flags add and hide. */
export const experienceEntries = (flags: FeatureFlags) => ({
  added: listed
    .filter((name) => {
      const row: PageRow = pages[name];
      return row.gate && gateAllows(row.gate, flags);
    })
    .map(palettePage),
  // With this flag the profile opens as a sheet from the rail.
  hidden: surfaceFlag("learn_hub_v2_enabled", flags) ? [pathTo("profile")] : [],
});

export function pagesOffered(flags: FeatureFlags) {
  const { added, hidden } = experienceEntries(flags);
  const hasSyllabus = syllabusLive(flags) || added.length > 0;
  const without = hasSyllabus ? hidden : [...hidden, pathTo("syllabus")];
  return [...PALETTE_PAGES.filter(({ path }) => !without.includes(path)), ...added];
}
