import { expect, test, vi } from "vitest";
import { record } from "./storage.ts";

test("a missing, damaged or wrong value reads as the fallback", () => {
  const history = record<string[]>("student", "history", []);
  expect(history.read()).toEqual([]);
  for (const damaged of ["{", "null", '{"0":"a"}', '"text"']) {
    localStorage.setItem("history", damaged);
    expect(history.read()).toEqual([]);
  }
  history.write(["a"]);
  expect(history.read()).toEqual(["a"]);
});

test("a long value is parsed once, and again when another window has changed it", () => {
  const history = record<string[]>("student", "history", []);
  history.write(["a"]);
  expect(history.read()).toBe(history.read());
  expect(() => history.read().push("b")).toThrow();
  localStorage.setItem("history", '["b"]');
  expect(history.read()).toEqual(["b"]);
});

test("a full storage is reported, not thrown", () => {
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  expect(record("student", "history", []).write([])).toBe(false);
});
