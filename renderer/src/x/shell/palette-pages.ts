import {
  Archive,
  BookOpen,
  CalendarCheck,
  ChartColumn,
  ChartNoAxesColumn,
  CircleUserRound,
  Download,
  FileText,
  Flame,
  FlaskConical,
  GraduationCap,
  Inbox,
  Layers,
  LayoutDashboard,
  LifeBuoy,
  type LucideIcon,
  Map as MapIcon,
  MessageSquare,
  PenLine,
  RotateCcw,
  School,
  Settings,
  SlidersHorizontal,
  Sparkles,
  StickyNote,
  Timer,
  Video,
  WandSparkles,
  Zap,
} from "lucide-react";

export interface PalettePage {
  label: string;
  /** Also the page's identity, for recent pages and shortcuts. */
  path: string;
  icon: LucideIcon;
  /** Searched, never shown. */
  keywords?: string[];
}

/** The pages that the command palette offers, in their order there. */
export const PALETTE_PAGES: PalettePage[] = [
  { label: "Home", path: "/", icon: LayoutDashboard },
  { label: "Plan", path: "/plan", icon: CalendarCheck, keywords: ["planner", "today"] },
  { label: "Study routine", path: "/study-plan", icon: SlidersHorizontal, keywords: ["schedule"] },
  { label: "Learn", path: "/learn", icon: BookOpen },
  { label: "Lessons", path: "/lessons", icon: GraduationCap, keywords: ["adaptive"] },
  { label: "Notes", path: "/notes", icon: StickyNote },
  { label: "Videos", path: "/videos", icon: Video },
  { label: "Flashcards", path: "/flashcards", icon: Layers },
  { label: "Syllabus", path: "/syllabus", icon: MapIcon },
  { label: "Explainers", path: "/explainer", icon: Zap },
  { label: "Practicals", path: "/practicals", icon: FlaskConical },
  { label: "Tests", path: "/tests", icon: FileText },
  { label: "Build a test", path: "/test-setup", icon: SlidersHorizontal, keywords: ["practice", "custom"] },
  { label: "Full mock exam", path: "/mock", icon: Timer, keywords: ["jamb", "waec", "neco"] },
  { label: "Sit a full past paper", path: "/papers", icon: FileText, keywords: ["past questions"] },
  { label: "Browse past questions", path: "/past-papers", icon: Archive, keywords: ["past papers"] },
  { label: "Theory and essay questions", path: "/theory", icon: PenLine, keywords: ["paper 2", "written"] },
  { label: "AI practice questions", path: "/generate-test", icon: WandSparkles, keywords: ["generate"] },
  { label: "Your mistakes", path: "/mistake-bank", icon: RotateCcw, keywords: ["mistake bank", "wrong"] },
  { label: "Daily challenge", path: "/daily-challenge", icon: CalendarCheck },
  {
    label: "Performance",
    path: "/review",
    icon: ChartNoAxesColumn,
    keywords: ["results", "analytics", "review"],
  },
  { label: "Test history", path: "/test-history", icon: ChartColumn },
  { label: "AI Tutor", path: "/ai-tutor", icon: Sparkles, keywords: ["chat", "ask"] },
  { label: "Streak", path: "/streak", icon: Flame },
  { label: "Profile", path: "/profile", icon: CircleUserRound },
  { label: "My school", path: "/myschool", icon: School },
  { label: "Subject manager", path: "/subject-manager", icon: Download, keywords: ["download", "subjects"] },
  { label: "Settings", path: "/settings", icon: Settings },
  { label: "Help and FAQ", path: "/help", icon: LifeBuoy },
  { label: "Contact support", path: "/new-ticket", icon: MessageSquare },
  { label: "My support tickets", path: "/tickets", icon: Inbox },
];
