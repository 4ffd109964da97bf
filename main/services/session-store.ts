import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { SECRET_KEYS } from "#common/session-keys.ts";
import { secureMembers } from "../contract.ts";
import { moveFileSync } from "../move-file.ts";
import { readJsonFile } from "../read-json-file.ts";
import type { Services } from "../shell/interface.ts";
import { type Application, type Log, serve } from "./application.ts";

const LONGEST_SECRET = 16_384;

/** Stores the session's secrets on disk, encrypted with the user's keychain. */
export function createSessionStore(encryption: Services["encryption"], userData: string, log: Log) {
  const file = join(userData, "secure-session.json");
  let kept: Map<string, string> | undefined;
  const secrets = () => {
    kept ??= read(file);
    return kept;
  };

  function available() {
    try {
      return encryption.available();
    } catch {
      return false;
    }
  }

  function remove(key: string) {
    if (!isAllowed(key)) return false;
    if (!secrets().delete(key)) return true;
    try {
      write(file, secrets());
    } catch {
      // On a full disk, the old file is deleted to make room. It must not stay: a student who has signed out would be
      // signed in again.
      rmSync(file, { force: true });
      try {
        write(file, secrets());
      } catch {
        return false;
      }
    }
    return true;
  }

  return {
    available,
    remove,
    get(key: string) {
      const secret = isAllowed(key) && available() && secrets().get(key);
      if (!secret) return null;
      try {
        return encryption.decrypt(Buffer.from(secret, "base64"));
      } catch (cause) {
        // The file is from another user or computer and can't be decrypted; the student has to sign in again.
        log.warn("[secureSession] could not decrypt", key, cause);
        remove(key);
        return null;
      }
    },
    set(key: string, value: unknown) {
      if (!isAllowed(key) || !available()) return false;
      if (typeof value !== "string" || value.length > LONGEST_SECRET) return false;
      try {
        secrets().set(key, Buffer.from(encryption.encrypt(value)).toString("base64"));
        write(file, secrets());
        return true;
      } catch (cause) {
        log.warn("[secureSession] set failed", cause);
        return false;
      }
    },
  };
}

export function registerSessionStore({ shell, userData, log }: Application) {
  const store = createSessionStore(shell.services.encryption, userData, log);
  serve(shell, secureMembers.available, store.available);
  serve(shell, secureMembers.get, (key) => store.get(String(key)));
  serve(shell, secureMembers.set, (key, value) => store.set(String(key), value));
  serve(shell, secureMembers.remove, (key) => store.remove(String(key)));
}

const isAllowed = (key: string) => (SECRET_KEYS as readonly string[]).includes(key);

function read(file: string) {
  const members = Object.entries(readJsonFile<Record<string, unknown>>(file) ?? {});
  return new Map(
    members.filter(
      (member): member is [string, string] => isAllowed(member[0]) && typeof member[1] === "string",
    ),
  );
}

/** Writes atomically, so that a power cut doesn't sign the student out. */
function write(file: string, secrets: Map<string, string>) {
  const unfinished = `${file}.tmp`;
  writeFileSync(unfinished, JSON.stringify(Object.fromEntries(secrets)), { mode: 0o600, flush: true });
  moveFileSync(unfinished, file);
}
