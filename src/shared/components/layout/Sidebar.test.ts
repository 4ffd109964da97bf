import { getByRole } from "@testing-library/dom";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { currentOwner } from "~/lib/practice/history/sync-status.ts";
import { saveSession } from "~/lib/session/session.ts";
import { askToSignIn, endSession } from "../../services/end-session.ts";
import "./Sidebar.ts";

const notify = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  const ignore = () => {};
  const updates = { onUpdateReady: ignore };
  vi.stubGlobal("vazuzevu", {
    notify,
    updates,
    onNavigateSettings: ignore,
    onCommandPaletteToggle: ignore,
  });
});
afterEach(() => {
  vi.useRealTimers();
  document.body.replaceChildren();
});

function showRail(active: string) {
  document.body.innerHTML = `<app-sidebar active-page="${active}" base-path="../../"></app-sidebar>`;
  const [lit] = document.querySelectorAll("[aria-current]");
  return lit?.textContent;
}

test.each([
  ["learn", "Learn"],
  ["", "Home"],
  ["account", undefined],
])("with the active page %o, the sidebar highlights %s", (active, lit) => {
  expect(showRail(active)).toBe(lit);
});

test("only support replies since the last check are announced", async () => {
  const counts = [2, 3, 3, 1, 2];
  const calls = answerRequests(() => [200, { unreadCount: counts.shift() }]);
  showRail("home");
  await vi.advanceTimersByTimeAsync(90_000);
  expect(calls).toHaveLength(0);

  localStorage.setItem("vazuzevu_token", "token");
  const told = [];
  for (let look = 0; look < 5; look++) {
    notify.mockClear();
    await vi.advanceTimersByTimeAsync(90_000);
    told.push(notify.mock.calls.length);
  }
  expect(told).toEqual([0, 1, 0, 0, 1]);
});

test("the profile menu shows who is studying, as text, and closes on a click elsewhere", () => {
  localStorage.setItem("vazuzevu_user", JSON.stringify({ name: "<i>Ada</i>", email: "ada@example.com" }));
  showRail("home");
  const avatar = document.querySelector<HTMLElement>(".avatar");
  const menu = document.querySelector<HTMLElement>(".menu");
  avatar?.click();
  expect([menu?.hidden, menu?.querySelector("b")?.textContent]).toEqual([false, "<i>Ada</i>"]);
  menu?.querySelector("p")?.click();
  expect(menu?.hidden).toBe(false);
  document.body.click();
  expect(menu?.hidden).toBe(true);
});

test("students who sign in later keep their results until then, and are reminded once it is needed", () => {
  saveSession("token", undefined, undefined, { id: "ada" });
  showRail("home");
  const notice = document.querySelector<HTMLElement>(".signed-out");
  const isHidden = [notice?.hidden];
  endSession();
  isHidden.push(notice?.hidden);
  getByRole(document.body, "button", { name: "Later" }).click();
  isHidden.push(notice?.hidden);
  expect(currentOwner()).toBe("ada");
  askToSignIn();
  expect([...isHidden, notice?.hidden]).toEqual([true, false, true, false]);
});
