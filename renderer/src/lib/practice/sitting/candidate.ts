import type { StoredUser } from "#common/api/auth.ts";

/** Returns the name shown in the exam hall. */
export const candidateName = (user: StoredUser | null) =>
  user?.fullName?.trim() || user?.name?.trim() || "Candidate";

/** Returns "AO" for "Ada Obi". */
export const initialsOf = (name: string) =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map(([letter = ""]) => letter.toUpperCase())
    .join("");
