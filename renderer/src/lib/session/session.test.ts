import { expect, test, vi } from "vitest";

/** A fake of the encrypted store. */
function encipheredStore(values: Record<string, string> = {}) {
  const store = {
    values,
    takesValues: true,
    available: () => true,
    get: (key: string) => values[key] ?? null,
    set(key: string, value: string) {
      if (store.takesValues) values[key] = value;
      return store.takesValues;
    },
    remove: (key: string) => delete values[key],
  };
  return store;
}

/** Simulates a page load: imports the session module anew. */
async function openPage(secure?: ReturnType<typeof encipheredStore>) {
  vi.resetModules();
  vi.stubGlobal("vazuzevuSecure", secure);
  return await import("./session.ts");
}

const user = { id: "ada", name: "Ada" };

test("tokens are not in local storage if the system can encrypt them", async () => {
  const secure = encipheredStore();
  const session = await openPage(secure);
  session.saveSession("access", "refresh", 2_000_000_000, user, "s1");
  expect(Object.values(localStorage).join()).not.toMatch(/access|refresh|s1/);
  const later = await openPage(secure);
  expect([later.getToken(), later.getRefreshToken(), later.getSessionId()]).toEqual([
    "access",
    "refresh",
    "s1",
  ]);
  expect(later.getUser()).toEqual(user);
});

test("the encrypted token is read once, not for every request", async () => {
  const secure = encipheredStore({ vazuzevu_token: "first" });
  const get = vi.spyOn(secure, "get");
  const session = await openPage(secure);
  expect([session.getToken(), session.getToken(), session.getToken()]).toEqual(["first", "first", "first"]);
  expect(get).toHaveBeenCalledTimes(1);
  session.updateTokens("second");
  expect(session.getToken()).toBe("second");
  session.clearSession();
  expect(session.getToken()).toBeNull();
});

test("unencrypted tokens of an older version are moved, and an encrypted one takes precedence", async () => {
  localStorage.setItem("vazuzevu_token", "old access");
  localStorage.setItem("vazuzevu_refresh", "old refresh");
  const session = await openPage(encipheredStore({ vazuzevu_token: "access" }));
  expect([session.getToken(), session.getRefreshToken()]).toEqual(["access", "old refresh"]);
  expect(localStorage).toHaveLength(0);
});

test("a token that can't be encrypted is stored in local storage instead", async () => {
  const secure = encipheredStore();
  const session = await openPage(secure);
  session.saveSession("first", "refresh");
  secure.takesValues = false;
  session.updateTokens("second");
  expect(session.getToken()).toBe("second");
  expect((await openPage(secure)).getToken()).toBe("second");
});

test("signing in leaves nothing of the account that was signed in before", async () => {
  const session = await openPage();
  session.saveSession("a", "refresh of a", 1, user, "session of a");
  session.saveSession("b");
  expect([session.getToken(), session.getRefreshToken(), session.getSessionId()]).toEqual(["b", null, null]);
});

test("a sign-in that can't be stored whole leaves nothing, neither of this account nor of the one before", async () => {
  const session = await openPage();
  session.saveSession("token of ada", "refresh of ada", 1, user, "session of ada");
  const { setItem } = Storage.prototype;
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(function (this: Storage, key, value) {
    if (key === "vazuzevu_user") throw new DOMException("full", "QuotaExceededError");
    setItem.call(this, key, value);
  });
  expect(() => session.saveSession("token of ben", "", 1, { id: "ben" })).toThrow("cannot be stored");
  expect([session.getToken(), session.getRefreshToken(), session.getUser()]).toEqual([null, null, null]);
});

test("a token is renewed shortly before it expires, and not when its expiry is unknown", async () => {
  const session = await openPage();
  const now = Math.floor(Date.now() / 1000);
  expect(session.isAccessTokenExpiring()).toBe(false);
  session.saveSession("token", "refresh", now + 30);
  expect(session.isAccessTokenExpiring()).toBe(true);
  session.updateTokens("token");
  expect(session.isAccessTokenExpiring()).toBe(true);
  session.updateTokens("token", "refresh", now + 90);
  expect(session.isAccessTokenExpiring()).toBe(false);
});

test("signing out forgets who the student is, but not their subjects or that they were set up here", async () => {
  const session = await openPage();
  const stats = { name: "Ada", email: "ada@example.com", subjects: ["Biology"] };
  localStorage.setItem("vazuzevu_user_stats", JSON.stringify(stats));
  session.saveSession("token", "refresh", 1, user, "s1");
  session.markSetupComplete();

  session.clearSession();
  expect([session.isSignedIn(), session.getUser(), session.isSetupComplete()]).toEqual([false, null, false]);
  expect(localStorage.getItem("vazuzevu_user_stats")).toBe('{"subjects":["Biology"]}');

  session.saveSession("token", "refresh", 1, { id: "bola" });
  expect(session.isSetupComplete()).toBe(false);
  session.markSetupComplete();
  session.saveSession("token", "refresh", 1, user);
  session.restoreSetupCompleteForCurrentUser();
  expect(session.isSetupComplete()).toBe(true);
});
