import type { SecureBridge } from "../../../../main/contract.ts";
import { assertStored, type Stored } from "../storage/storage.ts";
import { stored } from "../storage/stored.ts";

/*
 * The tokens and the session id. They are stored encrypted by the operating system. Local storage is only a fallback
 * if there is no such store or if it fails.
 */

/** Cache of the encrypted store: reading it blocks the page, and each request needs two values. */
const known = new Map<string, string>();

export function readSecret(place: Stored<string>) {
  const secret = known.get(place.key) ?? attempt(() => enciphered()?.get(place.key));
  if (secret) known.set(place.key, secret);
  return secret || place.read() || null;
}

export function writeSecret(place: Stored<string>, secret: string) {
  known.delete(place.key);
  const store = enciphered();
  if (attempt(() => store?.set(place.key, secret))) return place.remove();
  // Otherwise the old value would be read first.
  attempt(() => store?.remove(place.key));
  assertSessionStored(place.write(secret));
}

/** Throws if a part of the session couldn't be stored, as half a session could mix two accounts. */
export const assertSessionStored = (isStored: boolean) => assertStored(isStored, "The session");

export function removeSecret(place: Stored<string>) {
  known.delete(place.key);
  attempt(() => enciphered()?.remove(place.key));
  place.remove();
}

let store: SecureBridge | null | undefined;

function enciphered() {
  if (store !== undefined) return store;
  store = attempt(() => window.vazuzevuSecure?.available()) ? (window.vazuzevuSecure ?? null) : null;
  if (store) moveIn(store);
  return store;
}

/** Moves secrets from local storage, where older versions or an earlier failure left them. */
function moveIn(store: SecureBridge) {
  for (const place of [stored.token, stored.refreshToken, stored.sessionId]) {
    const left = place.read();
    if (left && attempt(() => store.get(place.key) ?? store.set(place.key, left))) place.remove();
  }
}

/** A failing store counts as empty. */
function attempt<T>(ask: () => T) {
  try {
    return ask();
  } catch {
    return null;
  }
}
