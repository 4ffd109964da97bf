import { act, renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { everyValueChanged, list } from "./storage.ts";
import { useStored } from "./use-stored.ts";

const covered = (subject: string) =>
  list<string>("student", `covered_${subject}`, (topic) => typeof topic === "string");

test("a screen follows what any part of the page writes or removes", () => {
  const { result } = renderHook(() => useStored(covered("physics")));
  expect(result.current).toEqual([]);
  act(() => covered("physics").keep(["motion"]));
  expect(result.current).toEqual(["motion"]);
  act(() => covered("physics").remove());
  expect(result.current).toEqual([]);
});

test("a value that did not change stays the same one, also for a key made from a subject", () => {
  const { result, rerender } = renderHook(({ subject }) => useStored(covered(subject)), {
    initialProps: { subject: "biology" },
  });
  const before = result.current;
  act(() => covered("chemistry").keep(["atoms"]));
  rerender({ subject: "biology" });
  expect(result.current).toBe(before);
  rerender({ subject: "chemistry" });
  expect(result.current).toEqual(["atoms"]);
});

test("all screens read again after the whole storage was exchanged", () => {
  const { result } = renderHook(() => useStored(covered("physics")));
  localStorage.setItem("covered_physics", '["waves"]');
  act(everyValueChanged);
  expect(result.current).toEqual(["waves"]);
});
