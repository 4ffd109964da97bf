import { getUser } from "../session/session.ts";
import { stored } from "../storage/stored.ts";
import { formatPhoneForDisplay } from "./phone-number.ts";
import { readUserStats } from "./user-stats.ts";

/** Returns the student's name. With `orFullName`, also the full name that some accounts have instead. */
export const studentName = ({ orFullName = false } = {}) => knownName(orFullName) || "Student";

/** Returns the name or, if there is none yet, the phone number or email address. */
export function whoIsSignedIn() {
  const { phone, email } = getUser() ?? {};
  return knownName(true) || formatPhoneForDisplay(phone ?? "") || email || "Student";
}

/** Returns the name with the email address or phone number, as students of a family may have the same name. */
export function studentInFull() {
  const { phone, email } = getUser() ?? {};
  const parts = [knownName(true), email || formatPhoneForDisplay(phone ?? "")];
  return parts.filter(Boolean).join(", ") || "Student";
}

/** False until a student who signs in by phone has completed the profile. */
export const hasName = () => Boolean(knownName(true));

function knownName(orFullName: boolean) {
  const user = getUser();
  const signedInAs = user?.name?.trim() || (orFullName && user?.fullName?.trim());
  return signedInAs || readUserStats().name?.trim();
}

/** The address of the student's picture, or nothing. */
export function studentPicture() {
  if (stored.pictureRemoved.read()) return "";
  const user = getUser();
  return user?.profilePicture || user?.photo || "";
}

/** The letter that is shown if there is no picture. */
export const initialOf = (name: string) => ([...name.trim()][0] ?? "S").toUpperCase();
