import { API_ORIGIN, AUTH_SERVICE_PATH } from "#common/settings.ts";

/** The main process names the API of this run in the page that it serves; see index.html. */
const apiOrigin = document.querySelector<HTMLMetaElement>("meta[name=api-origin]")?.content || API_ORIGIN;

/** Every request goes to this text followed directly by a path that begins with "/". */
export const API_URL: string = import.meta.env.VITE_API_URL || `${apiOrigin}/api`;

/** Where Google sign-in is carried out. */
export const AUTH_SERVICE_URL: string =
  import.meta.env.VITE_AUTH_SERVICE_URL || `${apiOrigin}${AUTH_SERVICE_PATH}`;

export const REQUEST_TIMEOUT_MS = 30_000;

export const ENDPOINTS = {
  LOGIN: "/auth/login",
  LOGOUT: "/auth/logout",
  REGISTER: "/auth/register",
  ME: "/auth/me",
  REFRESH: "/auth/refresh",
  RESEND_VERIFICATION: "/auth/resend-verification",
  FORGOT_PASSWORD: "/auth/forgot-password",
  DELETE_ACCOUNT: "/auth/account",
  PROFILE: "/profile",
  OTP_CAPABILITIES: "/auth/otp/capabilities",
  OTP_REQUEST: "/auth/otp/request",
  OTP_VERIFY: "/auth/otp/verify",
  OTP_DIRECT: "/auth/otp/direct",
  ACCOUNT_IDENTITY: "/account/identity",
  ACCOUNT_PHONE_PROMPT_SEEN: "/account/phone/prompt-seen",
  ACCOUNT_PHONE_REQUEST: "/account/phone/request",
  ACCOUNT_PHONE_VERIFY: "/account/phone/verify",
  ACCOUNT_PREFERENCES: "/account/preferences",
  CONTENT_CHECK_UPDATES: "/content/check-updates",
  CONTENT_DOWNLOAD_URL: "/content/download-url",
  CONTENT_SUBJECTS_META: "/content/subjects-meta",
  CONTENT_SYNC: "/content/sync",
  CONTENT_MANIFEST: "/content/manifest",
  CONTENT_LESSONS: "/content/lessons",
  CONTENT_EXPLAINERS: "/content/explainers",
  CONTENT_LEARNING_UNITS: "/content/learning-units",
  CONTENT_PAPERS: "/content/papers",
  CONTENT_FEATURE_FLAGS: "/content/feature-flags",
  ATTEMPTS: "/me/attempts",
  ANNOUNCEMENTS: "/content/announcements",
  AI_CHAT: "/ai/chat",
  AI_EXPLAIN: "/ai/explain",
  AI_GENERATE_FLASHCARDS: "/ai/generate-flashcards",
  AI_GENERATE_TEST: "/ai/generate-test",
  AI_EXPLAINER: "/ai/explainer",
  AI_STUDY_NOTES: "/ai/study-notes",
  AI_DAILY_CONCEPT: "/ai/daily-concept",
  AI_VOICES: "/ai/voices",
  AI_SPEECH: "/ai/speech",
  SCHOOL_ME: "/school-life/me",
  SCHOOL_FEED: "/school-life/feed",
  SCHOOL_ASSIGNMENTS: "/school-life/assignments",
  SCHOOL_EXAMS: "/school-life/exams",
  TICKETS: "/support/tickets",
  TICKET_CATEGORIES: "/support/categories",
  ERROR_REPORT: "/errors",
} as const;

const UNAUTHENTICATED = [
  ENDPOINTS.LOGIN,
  ENDPOINTS.REGISTER,
  ENDPOINTS.REFRESH,
  ENDPOINTS.FORGOT_PASSWORD,
  ENDPOINTS.RESEND_VERIFICATION,
  ENDPOINTS.OTP_CAPABILITIES,
  ENDPOINTS.OTP_REQUEST,
  ENDPOINTS.OTP_VERIFY,
  ENDPOINTS.OTP_DIRECT,
];

/** True for the calls that need no session: they never renew a token and never end a session. */
export function isUnauthenticatedEndpoint(path: string) {
  const [bare = ""] = path.split("?");
  return UNAUTHENTICATED.some((open) => bare === open || bare.startsWith(`${open}/`));
}
