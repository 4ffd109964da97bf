import { isSignedIn } from "../session/session.ts";
import { saveInAccount } from "./profile-outbox.ts";

interface NameRecord {
  fullName?: string;
  state?: string;
  /** The student agreed to the use of their data. */
  ndprConsent?: boolean;
}

const MAX_NAME_LENGTH = 80;

/** Sends the name to the account in the background. */
export function syncNameToServer({ fullName = "", state, ndprConsent }: NameRecord) {
  if (!isSignedIn()) return;
  const name = oneLine(fullName);
  const known = {
    ...(name && name !== "Student" && { fullName: name.slice(0, MAX_NAME_LENGTH) }),
    ...(state && { state }),
    ...(ndprConsent && { ndprConsent }),
  };
  if (Object.keys(known).length > 0) saveInAccount("name", known);
}

/** Trims a name and collapses its white space. */
export const oneLine = (name: string) => name.trim().replace(/\s+/g, " ");
