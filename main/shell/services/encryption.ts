import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { createRequire } from "node:module";
import type { Services } from "../interface.ts";

const IV_BYTES = 12;
const TAG_BYTES = 16;
const KEY_BYTES = 32;

interface Keychain {
  getSecret(): ArrayLike<number> | null;
  setSecret(secret: Uint8Array): void;
}

/** Enciphers texts with one random key that the system's keychain keeps. */
export function createEncryption(openKeychain: () => Keychain): Services["encryption"] {
  let key: Buffer | null = null;
  const keychainKey = () => {
    // A keychain that is locked may be open the next time.
    key ??= readKey(openKeychain);
    return key;
  };
  const neededKey = () => {
    const found = keychainKey();
    if (!found) throw new Error("This computer has no keychain to keep secrets with.");
    return found;
  };
  return {
    available: () => keychainKey() !== null,
    encrypt(text) {
      const iv = randomBytes(IV_BYTES);
      const cipher = createCipheriv("aes-256-gcm", neededKey(), iv);
      const enciphered = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
      return Buffer.concat([iv, cipher.getAuthTag(), enciphered]);
    },
    decrypt(data) {
      const bytes = Buffer.from(data);
      const decipher = createDecipheriv("aes-256-gcm", neededKey(), bytes.subarray(0, IV_BYTES));
      decipher.setAuthTag(bytes.subarray(IV_BYTES, IV_BYTES + TAG_BYTES));
      const text = decipher.update(bytes.subarray(IV_BYTES + TAG_BYTES));
      return Buffer.concat([text, decipher.final()]).toString("utf8");
    },
  };
}

/** The key, made at the first use; null when no keychain really keeps it. */
function readKey(openKeychain: () => Keychain) {
  try {
    const kept = openKeychain().getSecret();
    if (kept?.length === KEY_BYTES) return Buffer.from(kept);
    const made = randomBytes(KEY_BYTES);
    openKeychain().setSecret(made);
    return made.equals(Buffer.from(openKeychain().getSecret() ?? [])) ? made : null;
  } catch {
    return null;
  }
}

/** Left to itself, Linux falls back on a store that forgets everything when the computer is switched off. */
export function systemKeychain(appId: string): Keychain {
  const { Entry } = createRequire(import.meta.url)("@napi-rs/keyring") as typeof import("@napi-rs/keyring");
  return new Entry(appId, "session-key", { linux: { store: "secret-service" } });
}
