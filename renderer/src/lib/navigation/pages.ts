import type { GateRule } from "../flags.ts";

/** Entries of the navigation rail. */
export type RailKey =
  "home" | "plan" | "learn" | "tests" | "circle" | "review" | "ai" | "settings" | "profile";

export interface PageRow {
  path: string;
  /** Names of the query parameters that the page reads. */
  query?: readonly string[];
  /** The highlighted entry of the rail. Pages without one are shown without the rail. */
  rail?: RailKey | ((query: URLSearchParams) => RailKey);
  /** Visible without being signed in. */
  isPublic?: true;
  /** Only for students with these flags; others are redirected to the fallback. */
  gate?: GateRule & { fallback: "home" | "learn" | "ai-tutor" };
  /** Name in the command palette; pages without one aren't listed there. */
  label?: string;
  /** Additional search words for the palette. */
  keywords?: readonly string[];
}

const LESSONS = { flag: "learn_v2_enabled", fallback: "learn" } as const;
const EXPLAINING = { flag: "learn_v2_enabled", or: "learn_hub_v2_enabled", fallback: "ai-tutor" } as const;
const STREAM = { flag: "learn_v2_enabled", also: "stream_enabled", fallback: "learn" } as const;
const QUOTES = { flag: "voice_v2_enabled", fallback: "home" } as const;
const CIRCLE = { flag: "circle_enabled", fallback: "home" } as const;

/** All pages, in the palette's order. The key is the folder: `app/<name>/page.tsx`; Home has none. */
export const pages = {
  home: { path: "/", query: ["inbox", "hub"], rail: "home", label: "Home" },
  plan: { path: "/plan", rail: "plan", label: "Plan", keywords: ["planner", "today"] },
  "study-plan": {
    path: "/study-plan",
    query: ["subject"],
    rail: "plan",
    label: "Study routine",
    keywords: ["schedule"],
  },
  learn: { path: "/learn", query: ["subject"], rail: "learn", label: "Learn" },
  lessons: {
    path: "/lessons",
    query: ["subject", "lesson"],
    rail: "learn",
    label: "Lessons",
    keywords: ["adaptive"],
  },
  notes: { path: "/notes", query: ["subject", "note"], rail: "learn", label: "Notes" },
  videos: { path: "/videos", query: ["subject", "video"], rail: "learn", label: "Videos" },
  flashcards: { path: "/flashcards", query: ["subject", "deck"], rail: "learn", label: "Flashcards" },
  syllabus: { path: "/syllabus", query: ["subject", "filter"], rail: "learn", label: "Syllabus" },
  explainer: { path: "/explainer", query: ["subject", "id"], rail: "learn", label: "Explainers" },
  practicals: { path: "/practicals", query: ["subject"], rail: "learn", label: "Practicals" },
  tests: { path: "/tests", query: ["subject", "exam", "year"], rail: "tests", label: "Tests" },
  "test-setup": {
    path: "/test-setup",
    query: ["subject", "skill", "topic", "mode", "by"],
    rail: "tests",
    label: "Build a test",
    keywords: ["practice", "custom"],
  },
  mock: { path: "/mock", rail: "tests", label: "Full mock exam", keywords: ["jamb", "waec", "neco"] },
  papers: {
    path: "/papers",
    query: ["subject", "exam", "year"],
    rail: "tests",
    label: "Sit a full past paper",
    keywords: ["past questions"],
  },
  "past-papers": {
    path: "/past-papers",
    query: ["subject"],
    rail: "tests",
    label: "Browse past questions",
    keywords: ["past papers"],
  },
  theory: {
    path: "/theory",
    query: ["subject"],
    rail: "tests",
    label: "Theory and essay questions",
    keywords: ["paper 2", "written"],
  },
  "generate-test": {
    path: "/generate-test",
    query: ["subject"],
    rail: "tests",
    label: "AI practice questions",
    keywords: ["generate"],
  },
  "mistake-bank": {
    path: "/mistake-bank",
    rail: "tests",
    label: "Your mistakes",
    keywords: ["mistake bank", "wrong"],
  },
  "daily-challenge": { path: "/daily-challenge", rail: "learn", label: "Daily challenge" },
  review: {
    path: "/review",
    query: ["result"],
    rail: (query) => (query.has("result") ? "tests" : "review"),
    label: "Performance",
    keywords: ["results", "analytics", "review"],
  },
  "test-history": { path: "/test-history", rail: "review", label: "Test history" },
  "ai-tutor": {
    path: "/ai-tutor",
    query: ["subject", "seed"],
    rail: "ai",
    label: "AI Tutor",
    keywords: ["chat", "ask"],
  },
  streak: { path: "/streak", rail: "home", label: "Streak" },
  profile: { path: "/profile", rail: "settings", label: "Profile" },
  myschool: { path: "/myschool", rail: "settings", label: "My school" },
  "subject-manager": {
    path: "/subject-manager",
    rail: "settings",
    label: "Subject manager",
    keywords: ["download", "subjects"],
  },
  settings: { path: "/settings", query: ["section"], rail: "settings", label: "Settings" },
  help: { path: "/help", isPublic: true, rail: "settings", label: "Help and FAQ" },
  "new-ticket": { path: "/new-ticket", rail: "settings", label: "Contact support" },
  tickets: { path: "/tickets", rail: "settings", label: "My support tickets" },

  "learn/v2": {
    path: "/learn/v2/",
    rail: "learn",
    gate: LESSONS,
    label: "Interactive lessons",
    keywords: ["today", "session"],
  },
  "learn/v2/flashcards": {
    path: "/learn/v2/flashcards/",
    rail: "learn",
    gate: LESSONS,
    label: "Lesson flashcards",
    keywords: ["cards", "decks"],
  },
  "learn/v2/stream": {
    path: "/learn/v2/stream/",
    query: ["subject"],
    rail: "learn",
    gate: STREAM,
    label: "Stream",
    keywords: ["cards"],
  },
  "learn/v2/notes": {
    path: "/learn/v2/notes/",
    query: ["kind"],
    rail: "learn",
    gate: LESSONS,
    label: "Notes and practicals",
    keywords: ["reading", "articles"],
  },
  "learn/v2/explain": {
    path: "/learn/v2/explain/",
    query: ["subject"],
    rail: "learn",
    gate: EXPLAINING,
    label: "Explain a topic",
    keywords: ["teach", "zorby"],
  },
  "learn/v2/revision": {
    path: "/learn/v2/revision/",
    rail: "learn",
    gate: LESSONS,
    label: "Revision",
    keywords: ["key points", "formulas", "terms"],
  },
  "learn/v2/review": {
    path: "/learn/v2/review/",
    rail: "learn",
    gate: LESSONS,
    label: "Review",
    keywords: ["due", "remember"],
  },
  "learn/v2/search": {
    path: "/learn/v2/search/",
    rail: "learn",
    gate: LESSONS,
    label: "Search lessons",
    keywords: ["find"],
  },
  "home/quotes": { path: "/home/quotes", rail: "home", gate: QUOTES, label: "Saved quotes" },
  circle: {
    path: "/circle/",
    rail: "circle",
    gate: CIRCLE,
    label: "Circle",
    keywords: ["community", "posts"],
  },
  "circle/new": {
    path: "/circle/new/",
    query: ["hub"],
    rail: "circle",
    gate: CIRCLE,
    label: "Write a post",
    keywords: ["circle", "ask"],
  },
  "circle/search": {
    path: "/circle/search/",
    rail: "circle",
    gate: CIRCLE,
    label: "Search Circle",
    keywords: ["people", "posts"],
  },
  "circle/hubs": {
    path: "/circle/hubs/",
    rail: "circle",
    gate: CIRCLE,
    label: "Subjects and exams",
    keywords: ["circle", "hubs"],
  },
  "circle/groups": {
    path: "/circle/groups/",
    rail: "circle",
    gate: CIRCLE,
    label: "Study groups",
    keywords: ["circle"],
  },
  "circle/saved": {
    path: "/circle/saved/",
    rail: "circle",
    gate: CIRCLE,
    label: "Saved posts",
    keywords: ["circle"],
  },
  "circle/me": { path: "/circle/me/", rail: "circle", gate: CIRCLE, label: "My Circle profile" },

  "learn/v2/subject": { path: "/learn/v2/subject/", query: ["s"], rail: "learn", gate: LESSONS },
  "learn/v2/lesson": { path: "/learn/v2/lesson/", query: ["id", "step"], gate: LESSONS },
  "learn/v2/unit-test": {
    path: "/learn/v2/unit-test/",
    query: ["unit", "title"],
    rail: "learn",
    gate: LESSONS,
  },
  "learn/v2/reading": { path: "/learn/v2/reading/", query: ["id"], rail: "learn", gate: LESSONS },
  "learn/v2/teach": {
    path: "/learn/v2/teach/",
    query: ["subject", "topic", "subtopic"],
    rail: "learn",
    gate: EXPLAINING,
  },
  library: { path: "/library", query: ["subject"], rail: "learn" },
  "papers/sit": {
    path: "/papers/sit",
    query: ["subject", "examBody", "year", "paper"],
    rail: "tests",
  },
  "test-taking": { path: "/test-taking" },
  ticket: { path: "/ticket", query: ["id"], rail: "settings" },
  "circle/post": { path: "/circle/post/", query: ["id"], rail: "circle", gate: CIRCLE },
  "circle/question": { path: "/circle/question/", query: ["id"], rail: "circle", gate: CIRCLE },
  "circle/hub": { path: "/circle/hub/", query: ["slug"], rail: "circle", gate: CIRCLE },
  "circle/join": { path: "/circle/join/", query: ["code"], rail: "circle", gate: CIRCLE },
  "circle/person": { path: "/circle/person/", query: ["u"], rail: "circle", gate: CIRCLE },
  "circle/privacy": { path: "/circle/privacy/", rail: "circle", gate: CIRCLE },
  "circle/welcome": { path: "/circle/welcome/", rail: "circle", gate: CIRCLE },
  "circle/rules": { path: "/circle/rules/", rail: "circle", gate: CIRCLE },
  "circle/share": {
    path: "/circle/share/",
    query: ["key", "claim", "milestone", "pct"],
    rail: "circle",
    gate: CIRCLE,
  },

  login: { path: "/login", isPublic: true },
  register: { path: "/register", isPublic: true },
  "auth-method": { path: "/auth-method", isPublic: true },
  "phone-otp": { path: "/phone-otp", isPublic: true },
  "profile-complete": { path: "/profile-complete", isPublic: true },
  "role-selection": { path: "/role-selection", isPublic: true },
  "education-stage": { path: "/education-stage", isPublic: true },
  "exam-track": { path: "/exam-track", isPublic: true, query: ["stage"] },
  "onboarding/carousel": { path: "/onboarding/carousel", isPublic: true },
  "onboarding/setup": { path: "/onboarding/setup", isPublic: true, query: ["stage", "examTrack"] },
  waitlist: { path: "/waitlist", isPublic: true, query: ["stage"] },
  "waitlist-dashboard": {
    path: "/waitlist-dashboard",
    isPublic: true,
    query: ["referralCode", "position", "stage"],
  },
  "coming-soon-parent": { path: "/coming-soon-parent", isPublic: true },
  "coming-soon-educator": { path: "/coming-soon-educator", isPublic: true },
} as const satisfies Record<string, PageRow>;

export type PageName = keyof typeof pages;

/** The URL of an existing page. Only `pathTo` creates it. */
export type PagePath = string & { readonly isPage: true };

type QueryOf<Name extends PageName> = (typeof pages)[Name] extends {
  query: readonly (infer Key extends string)[];
}
  ? { [key in Key]?: string | number | null }
  : Record<string, never>;

/** Returns a page's URL: `pathTo("flashcards", { subject })`. Empty parameters are left out. */
export function pathTo<Name extends PageName>(name: Name, query?: QueryOf<Name>) {
  const given = Object.entries<string | number | null | undefined>(query ?? {})
    .filter(([, value]) => value !== undefined && value !== null && value !== "")
    .map(([key, value]) => `${key}=${encodeURIComponent(String(value))}`);
  return (pages[name].path + (given.length > 0 ? `?${given.join("&")}` : "")) as PagePath;
}

const withoutLastSlash = (path: string) => path.replace(/\/$/, "");

const names = new Map(Object.entries(pages).map(([name, { path }]) => [withoutLastSlash(path), name]));

/** Finds the page of a path, with or without a trailing slash; undefined if there is none. */
export function pageAt(path: string): (PageRow & { name: PageName }) | undefined {
  const name = names.get(withoutLastSlash(path)) as PageName | undefined;
  return name && { name, ...pages[name] };
}
