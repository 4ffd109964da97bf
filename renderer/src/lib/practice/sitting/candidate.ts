import type { StoredUser } from "#common/api/auth.ts";

/** What the hall calls the student; a guest is one of many. */
export const candidateName = (user: StoredUser | null) =>
  user?.fullName?.trim() || user?.name?.trim() || "Candidate";

/** "AO" for Ada Obi. */
export const initialsOf = (name: string) =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(([letter = ""]) => letter.toUpperCase())
    .join("");
