import type { SecureBridge } from "../../../../main/contract.ts";
import { assertStored, type Stored } from "../storage/storage.ts";
import { stored } from "../storage/stored.ts";

/*
 * The tokens and the session id. They live in the store that the operating system enciphers, under the
 * key of their row, and in local storage itself only where there is no such store or it refuses.
 */

/** Read once from the enciphered store: the page stands still for its answers, and each request needs two. */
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
  // The value that it replaces would be found first.
  attempt(() => store?.remove(place.key));
  assertSessionStored(place.write(secret));
}

/** Signing in with half of the session stored would mix two accounts. */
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

/** Takes over what an older version, or a refusal in an earlier run, left readable in local storage. */
function moveIn(store: SecureBridge) {
  for (const place of [stored.token, stored.refreshToken, stored.sessionId]) {
    const left = place.read();
    if (left && attempt(() => store.get(place.key) ?? store.set(place.key, left))) place.remove();
  }
}

/** A store that fails is a store that has nothing. */
function attempt<T>(ask: () => T) {
  try {
    return ask();
  } catch {
    return null;
  }
}
