import { profile } from "#common/api/profile.ts";
import { call } from "../api/call.ts";
import { dataUrlOf } from "../data-url.ts";
import { currentAccount, isSignedIn } from "../session/session.ts";
import { stored } from "../storage/stored.ts";
import { saveProfilePicture } from "./profile-fields.ts";
import { studentPicture } from "./student.ts";

const TIMEOUT_MS = 10_000;

/** Fetches the account's picture if this computer has none, as after each sign-in. */
export async function fetchPicture() {
  const account = currentAccount();
  const isMissing = () =>
    isSignedIn() && currentAccount() === account && !studentPicture() && !stored.pictureRemoved.read();
  if (!isMissing()) return;
  try {
    const picture = await dataUrlOf(await call(profile.avatar, { signal: AbortSignal.timeout(TIMEOUT_MS) }));
    // The student may have chosen another picture during the request.
    if (isMissing()) saveProfilePicture(picture);
  } catch {
    // The account may have none. Otherwise, the next start tries again.
  }
}

export const uploadAvatar = (image: string) => call(profile.saveAvatar, { body: { image } });
