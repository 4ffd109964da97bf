import type { UserStats } from "./account/user-stats.ts";
import { plainText, record } from "./storage.ts";

/** Every key that the pages keep in local storage, by area. Types come from the areas themselves. */
export const stored = {
  // frame
  theme: plainText("vazuzevu_theme"),

  // account
  userStats: record<UserStats>("vazuzevu_user_stats", {}),

  // subjects

  // tests

  // learning

  // home and plan

  // community
};
