import { KEYS } from "../../../common/session-keys.ts";
import { subKey } from "../../../common/slugs.ts";
import type { UserStats } from "./account/user-stats.ts";
import type { FeatureFlags } from "./flags.ts";
import type { StudyTask } from "./plan/study-tasks.ts";
import type { StoredUser } from "./session.ts";
import { plainText, record } from "./storage.ts";

/** Every key that the pages keep in local storage, by area. Types come from the areas themselves. */
export const stored = {
  // frame
  theme: plainText("vazuzevu_theme"),
  featureFlags: record<FeatureFlags>("vazuzevu_feature_flags", {}),

  // account (the first three are read through session.ts: most of the time they are not in local storage)
  token: plainText(KEYS.TOKEN),
  refreshToken: plainText(KEYS.REFRESH),
  sessionId: plainText(KEYS.SESSION_ID),
  tokenExpiry: plainText(KEYS.TOKEN_EXPIRY),
  user: record<StoredUser | null>(KEYS.USER, null),
  userNickname: plainText("vazuzevu_user_nickname"),
  userAvatar: plainText("vazuzevu_user_avatar"),
  role: plainText("vazuzevu_role"),
  setupComplete: plainText("vazuzevu_setup_complete"),
  setupCompleteUsers: record<unknown[]>("vazuzevu_setup_complete_users", []),
  userStats: record<UserStats>("vazuzevu_user_stats", {}),

  // subjects

  // tests

  // learning

  // home and plan
  studyTasks: record<StudyTask[]>("vazuzevu_study_tasks", []),
  coveredSkills: (subject: string) => record<string[]>(`vazuzevu_covered_${subKey(subject)}`, []),
  // One exam for all, from before each had a date of its own; only read.
  olderExamDate: plainText("vazuzevu_exam_date"),
  olderExamName: plainText("vazuzevu_exam_name"),

  // community
};
