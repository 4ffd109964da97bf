import { act, renderHook } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { clearSession, saveSession } from "../session/session.ts";
import { stored } from "./stored.ts";
import { useTyped } from "./use-typed.ts";

const row = stored.ticketReply("a");
const open = () => renderHook(() => useTyped(row, (text) => text === "")).result;
const closeWindow = () => window.dispatchEvent(new Event("pagehide"));

beforeEach(() => saveSession("token", "refresh", undefined, { id: "ada" }));

test("a text is stored when the student pauses, and removed as soon as it is sent", () => {
  vi.useFakeTimers();
  const form = open();
  act(() => form.current[1]("Hel"));
  act(() => form.current[1]("Hello"));
  expect([form.current[0], row.read()]).toEqual(["Hello", ""]);
  vi.runAllTimers();
  expect(row.read()).toBe("Hello");
  act(() => form.current[1](null));
  expect([form.current[0], localStorage.getItem(row.key)]).toEqual(["", null]);
  vi.useRealTimers();
});

test("the last letters are stored if the window is closed at once, also when the session ends", () => {
  const form = open();
  act(() => form.current[1]("Hello"));
  closeWindow();
  expect(row.read()).toBe("Hello");
  act(() => form.current[1]("Hello!"));
  clearSession();
  closeWindow();
  expect(row.read()).toBe("Hello!");
});

test("typing goes on if the storage is full, also on the next page, but not for another student", () => {
  const setItem = vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("Full", "QuotaExceededError");
  });
  const { result, unmount } = renderHook(() => useTyped(row, (text) => text === ""));
  act(() => result.current[1]("Hello"));
  unmount();
  const nextPage = open();
  expect(nextPage.current[0]).toBe("Hello");
  setItem.mockRestore();
  closeWindow();
  expect(row.read()).toBe("Hello");

  act(() => nextPage.current[1]("Hello!"));
  row.remove();
  saveSession("token", "refresh", undefined, { id: "ben" });
  expect(open().current[0]).toBe("");
  closeWindow();
  expect(row.read()).toBe("");
});
