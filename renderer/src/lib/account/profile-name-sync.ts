import { profile } from "#common/api/profile.ts";
import { call } from "../api/call.ts";
import { isSignedIn } from "../session/session.ts";

interface NameRecord {
  fullName?: string;
  state?: string;
  /** The student agreed to the use of their data. */
  ndprConsent?: boolean;
}

const MAX_NAME_LENGTH = 80;

/** Sends the name to the account, once and in the background, ignoring failures. */
export function syncNameToServer({ fullName = "", state, ndprConsent }: NameRecord) {
  if (!isSignedIn()) return;
  const name = oneLine(fullName);
  const known = {
    ...(name && name !== "Student" && { fullName: name.slice(0, MAX_NAME_LENGTH) }),
    ...(state && { state }),
    ...(ndprConsent && { ndprConsent }),
  };
  if (Object.keys(known).length === 0) return;
  void call(profile.save, { body: known }).catch(() => {});
}

/** Trims a name and collapses its white space. */
export const oneLine = (name: string) => name.trim().replace(/\s+/g, " ");
