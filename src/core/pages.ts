/**
 * All pages, with their paths below `src`. The build makes a document for each row with a script. `addressOf` returns
 * links to them.
 */
export const pages = {
  index: page("index", "Ruvuzere Vava - Loading...", { theme: "light" }),
  notFound: page("shared/pages/404", "Page Not Found — Vazuzevu", { rail: "" }),

  carousel: page("features/auth/onboarding/carousel", "Welcome - The Vazuzevu App", { theme: "light" }),
  roleSelection: page("features/auth/onboarding/role-selection", "Select Role - Vazuzevu", {
    theme: "light",
  }),
  comingSoonEducator: page(
    "features/auth/onboarding/coming-soon-educator",
    "Coming Soon - Educator Portal | Vazuzevu",
    { theme: "light" },
  ),
  comingSoonParent: page(
    "features/auth/onboarding/coming-soon-parent",
    "Coming Soon - Parent Portal | Vazuzevu",
    { theme: "light" },
  ),
  setup: page("features/auth/onboarding/setup", "Set Up Profile"),
  login: page("features/auth/login/login", "Login - Vazuzevu", { theme: "light" }),
  register: page("features/auth/register/register", "Create Account - Vazuzevu", { theme: "light" }),
  authMethod: page("features/auth/auth-method/auth-method", "Choose Sign-in Method - Vazuzevu", {
    theme: "stored",
  }),
  phoneOtp: page("features/auth/phone-otp/phone-otp", "Phone Sign-up - Vazuzevu", { theme: "stored" }),
  profileComplete: page(
    "features/auth/profile-complete/profile-complete",
    "Complete Your Profile - Vazuzevu",
    { theme: "stored" },
  ),
  educationStage: page("features/auth/education-stage/education-stage", "What Class Are You In? - Vazuzevu", {
    theme: "stored",
  }),
  examTrack: page("features/auth/exam-track/exam-track", "Which Exam? - Vazuzevu", { theme: "stored" }),
  waitlist: page("features/auth/waitlist/waitlist", "Join the Waitlist - Vazuzevu", { theme: "stored" }),
  waitlistDashboard: page(
    "features/auth/waitlist-dashboard/waitlist-dashboard",
    "Waitlist Dashboard - Vazuzevu",
    { theme: "stored" },
  ),

  home: page("features/student/dashboard/home-page-view/home", "The Vazuzevu App - Dashboard", {
    rail: "home",
  }),
  streak: page("features/student/dashboard/streak/streak", "Streak Extended! - Vazuzevu", { theme: "light" }),
  plan: page("features/student/plan/plan-page-view/plan", "The Vazuzevu App - Plan", { rail: "plan" }),

  tests: page("features/student/tests/test-page/test", "The Vazuzevu App - Test Setup", { rail: "tests" }),
  mistakeBank: page("features/student/tests/mistake-bank/mistake-bank", "Mistake Bank - Vazuzevu", {
    rail: "tests",
  }),
  testTaking: page("features/student/tests/test-taking-view/testtaking", "CBT Session - Vazuzevu", {
    hasFormulas: true,
  }),
  review: page("features/student/review/review-page-view/review", "Performance & Review - Vazuzevu", {
    rail: "review",
    hasFormulas: true,
  }),

  learn: page("features/student/learn/learn-page-view/learn", "The Vazuzevu App - Learn Ecosystem", {
    rail: "learn",
  }),
  modules: page("features/student/learn/modules/modules", "Modules - Vazuzevu", { rail: "learn" }),
  lesson: page("features/student/learn/lesson/lesson", "The Vazuzevu App - Lesson", { rail: "learn" }),
  practicals: page("features/student/learn/practicals/practicals", "Practicals - Vazuzevu", {
    rail: "learn",
  }),
  practicalPlayer: page("features/student/learn/practicals/practical-player", "Practical - Vazuzevu"),
  library: page("features/student/learn/library/library", "Library - Vazuzevu", {
    rail: "learn",
    hasFormulas: true,
  }),
  pastPapers: page("features/student/learn/past-papers/past-papers", "Past Papers - Vazuzevu", {
    rail: "learn",
    hasFormulas: true,
  }),
  flashcards: page("features/student/learn/flashcards/flashcards", "Flashcards - Vazuzevu", {
    hasFormulas: true,
  }),
  explainer: page("features/student/learn/explainer/explainer", "Vazuzevu — Explainer", { theme: "light" }),
  aiTutor: page("features/student/learn/ai-tutor/ai-tutor", "Vazuzevu AI Tutor", {
    rail: "ai",
    hasFormulas: true,
  }),
  syllabus: page("features/student/learn/syllabus/syllabus", "Syllabus - Vazuzevu", { rail: "learn" }),
  dailyChallenge: page(
    "features/student/learn/daily-challenge/daily-challenge",
    "Daily Challenge - Vazuzevu",
    { rail: "learn" },
  ),
  levelChecker: page("features/student/learn/level-checker/level-checker", "KWL Chart — Vazuzevu", {
    rail: "learn",
  }),
  placementQuiz: page("features/student/learn/placement-quiz/placement-quiz", "Placement Quiz - Vazuzevu", {
    rail: "learn",
    hasFormulas: true,
  }),
  studyPlan: page("features/student/learn/study-plan/study-plan", "Study Plan - Vazuzevu", { rail: "learn" }),

  settings: page("features/student/profile/settings/settings", "Settings - Vazuzevu", { rail: "settings" }),
  help: page("features/student/profile/help/help", "Help Center - Vazuzevu", { rail: "account" }),
  tickets: page("features/student/profile/support-center/tickets", "My Tickets - Vazuzevu", {
    rail: "account",
  }),
  ticket: page("features/student/profile/support-center/ticket", "Ticket - Vazuzevu", { rail: "account" }),
  newTicket: page("features/student/profile/support-center/new-ticket", "New Ticket - Vazuzevu", {
    rail: "account",
  }),
  downloadManager: page(
    "features/student/profile/download-manager/download-manager",
    "Subject Manager — Vazuzevu",
    { rail: "account" },
  ),
  mySchool: page("features/student/myschool/myschool", "My School - Vazuzevu", { rail: "account" }),
};

export type PageName = keyof typeof pages;

export interface PageRow {
  path: string;
  title: string;
  /** The active sidebar entry: "account" highlights none, an empty string Home. Undefined leaves out the sidebar. */
  rail?: string;
  /** The theme until the student chooses one: the system's, or light for "stored". "light" ignores the choice. */
  theme?: "stored" | "light";
  /** Loads the style sheet for mathematical formulas. */
  hasFormulas?: boolean;
}

function page(path: string, title: string, others: Omit<PageRow, "path" | "title"> = {}): PageRow {
  return { path, title, ...others };
}

/** Returns the relative path from a page's folder to `src`. */
export const basePathOf = (path: string) => "../".repeat(path.split("/").length - 1);
