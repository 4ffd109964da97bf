import { profile } from "#common/api/profile.ts";
import { call } from "../api/call.ts";
import { dataUrlOf } from "../data-url.ts";
import { getToken } from "../session/session.ts";

const TIMEOUT_MS = 10_000;

/** Returns the account's picture as a data URL; null if there is none or the server can't be reached. */
export async function fetchAvatar() {
  if (!getToken()) return null;
  try {
    const image = await call(profile.avatar, { signal: AbortSignal.timeout(TIMEOUT_MS) });
    return await dataUrlOf(image);
  } catch {
    return null;
  }
}

export const uploadAvatar = (image: string) => call(profile.saveAvatar, { body: { image } });
