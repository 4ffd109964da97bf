import { account } from "#common/api/account.ts";
import { announcements } from "#common/api/announcements.ts";
import { attempts } from "#common/api/attempts.ts";
import { auth } from "#common/api/auth.ts";
import { contentSync } from "#common/api/content-sync.ts";
import { errors } from "#common/api/errors.ts";
import { featureFlags } from "#common/api/feature-flags.ts";
import { flashcards } from "#common/api/flashcards.ts";
import { generatedTests } from "#common/api/generated-tests.ts";
import { phoneSignIn } from "#common/api/phone-sign-in.ts";
import { profile } from "#common/api/profile.ts";
import { schoolLife } from "#common/api/school-life.ts";
import { speech } from "#common/api/speech.ts";
import { studyHelp } from "#common/api/study-help.ts";
import { subjects } from "#common/api/subjects.ts";
import { support } from "#common/api/support.ts";
import { tutor } from "#common/api/tutor.ts";

export * from "./server.ts";

/** Paths by name. Those that the application calls are taken from `common/api`. */
export const ENDPOINTS = {
  LOGIN: auth.login.path,
  LOGOUT: auth.logout.path,
  REGISTER: auth.register.path,
  ME: auth.me.path,
  REFRESH: auth.refresh.path,
  RESEND_VERIFICATION: auth.resendVerification.path,
  FORGOT_PASSWORD: auth.forgotPassword.path,
  DELETE_ACCOUNT: auth.deleteAccount.path,
  PROFILE: profile.read.path,
  OTP_CAPABILITIES: phoneSignIn.capabilities.path,
  OTP_REQUEST: phoneSignIn.requestCode.path,
  OTP_VERIFY: phoneSignIn.verifyCode.path,
  OTP_DIRECT: phoneSignIn.direct.path,
  ACCOUNT_IDENTITY: account.identity.path,
  ACCOUNT_PHONE_PROMPT_SEEN: account.phonePromptSeen.path,
  ACCOUNT_PHONE_REQUEST: account.requestCode.path,
  ACCOUNT_PHONE_VERIFY: account.verifyCode.path,
  ACCOUNT_PREFERENCES: account.preferences.path,
  CONTENT_CHECK_UPDATES: subjects.updates.path,
  CONTENT_DOWNLOAD_URL: subjects.packageLink.path,
  CONTENT_SUBJECTS_META: subjects.catalog.path,
  CONTENT_SYNC: contentSync.page.path,
  CONTENT_MANIFEST: contentSync.manifest.path,
  CONTENT_LESSONS: "/content/lessons",
  CONTENT_EXPLAINERS: contentSync.explainers.path,
  CONTENT_LEARNING_UNITS: "/content/learning-units",
  CONTENT_PAPERS: "/content/papers",
  CONTENT_FEATURE_FLAGS: featureFlags.all.path,
  ATTEMPTS: attempts.add.path,
  ANNOUNCEMENTS: announcements.all.path,
  AI_CHAT: tutor.chat.path,
  AI_EXPLAIN: studyHelp.explain.path,
  AI_GENERATE_FLASHCARDS: flashcards.generate.path,
  AI_GENERATE_TEST: generatedTests.generate.path,
  AI_EXPLAINER: tutor.explainer.path,
  AI_STUDY_NOTES: studyHelp.notes.path,
  AI_DAILY_CONCEPT: "/ai/daily-concept",
  AI_VOICES: speech.voices.path,
  AI_SPEECH: speech.say.path,
  SCHOOL_ME: "/school-life/me",
  SCHOOL_FEED: schoolLife.feed.path,
  SCHOOL_ASSIGNMENTS: "/school-life/assignments",
  SCHOOL_EXAMS: "/school-life/exams",
  TICKETS: support.tickets.path,
  TICKET_CATEGORIES: support.categories.path,
  ERROR_REPORT: errors.report.path,
} as const;

const UNAUTHENTICATED: string[] = [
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

/** True for endpoints that need no session. They never renew or end one. */
export function isUnauthenticatedEndpoint(path: string) {
  const [bare = ""] = path.split("?");
  return UNAUTHENTICATED.some((open) => bare === open || bare.startsWith(`${open}/`));
}
