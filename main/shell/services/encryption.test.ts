import { expect, test } from "vitest";
import { createEncryption } from "./encryption.ts";

test("an encrypted text can be read after a restart, but not if it was changed", () => {
  let kept: Uint8Array | null = null;
  const start = () =>
    createEncryption(() => ({
      getSecret: () => kept,
      setSecret: (secret) => {
        kept = secret;
      },
    }));
  const secret = start().encrypt("₦ token");
  expect(Buffer.from(secret).includes("token")).toBe(false);
  expect(start().decrypt(secret)).toBe("₦ token");
  secret[0] = Number(secret[0]) ^ 1;
  expect(() => start().decrypt(secret)).toThrow();
});

test("a keychain that was locked at first is used as soon as it is open", () => {
  let kept: Uint8Array | null = null;
  let isLocked = true;
  const encryption = createEncryption(() => ({
    getSecret() {
      if (isLocked) throw new Error("locked");
      return kept;
    },
    setSecret: (secret) => {
      kept = secret;
    },
  }));
  expect(encryption.available()).toBe(false);
  isLocked = false;
  expect(encryption.available()).toBe(true);
});

test.each([
  ["there is none", () => null],
  ["it forgets what it is given", () => ({ getSecret: () => null, setSecret: () => {} })],
])("the keychain counts as missing when %s", (_case, keychain) => {
  const encryption = createEncryption(keychain as () => never);
  expect(encryption.available()).toBe(false);
  expect(() => encryption.encrypt("token")).toThrow("no keychain");
});
