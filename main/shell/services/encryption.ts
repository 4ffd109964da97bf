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

/** Encrypts texts with a random key that is stored in the system's keychain. */
export function createEncryption(openKeychain: () => Keychain): Services["encryption"] {
  let key: Buffer | null = null;
  const keychainKey = () => {
    // Retried on each call, as a locked keychain may be unlocked later.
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

/** Returns the stored key, or a new one on first use; null if the keychain doesn't store it. */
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

/** On Linux it insists on the secret service: the default fallback loses everything when the computer is switched off. */
export function systemKeychain(appId: string): Keychain {
  const { Entry } = createRequire(import.meta.url)("@napi-rs/keyring") as typeof import("@napi-rs/keyring");
  return new Entry(appId, "session-key", { linux: { store: "secret-service" } });
}
