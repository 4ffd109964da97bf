import { getUser } from "../session/session.ts";
import { readUserStats } from "./user-stats.ts";

/** Returns the student's name. With `orFullName`, also the full name that some accounts have instead. */
export function studentName({ orFullName = false } = {}) {
  const user = getUser();
  const signedInAs = user?.name?.trim() || (orFullName && user?.fullName?.trim());
  return signedInAs || readUserStats().name?.trim() || "Student";
}

/** The address of the student's picture, or nothing. */
export function studentPicture() {
  const user = getUser();
  return user?.profilePicture || user?.photo || "";
}

/** The letter that is shown if there is no picture. */
export const initialOf = (name: string) => ([...name.trim()][0] ?? "S").toUpperCase();
