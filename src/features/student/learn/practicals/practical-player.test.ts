import { fireEvent, getByRole, getByText, queryByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { stored } from "~/lib/storage/stored.ts";
import type { PracticalStep } from "../../../../core/data/practicals/practical.ts";

beforeEach(() => {
  vi.spyOn(history, "back").mockImplementation(() => {});
  vi.resetModules();
  document.body.replaceChildren();
});

const stopwatch: PracticalStep = {
  id: "time",
  type: "reading",
  title: "Time it",
  reading: {
    instrument: "Stopwatch",
    instructions: "Press",
    unit: "s",
    min: 0,
    max: 1,
    step: 0.1,
    target: 0.2,
    tolerance: 0.1,
    resultLabel: "Time",
  },
};
const shelf: PracticalStep = {
  id: "shelf",
  type: "apparatus",
  title: "Choose",
  apparatus: [
    { id: "bob", name: "Bob", icon: "circle-dot", essential: true },
    { id: "magnet", name: "Magnet", icon: "magnet", essential: false },
    { id: "ammeter", name: "Ammeter", icon: "gauge", essential: false },
  ],
};

async function open(...steps: PracticalStep[]) {
  const practical = { id: "swing", subjectSlug: "physics", title: "", topic: "", objective: "" };
  stored.syncedPracticals.write([{ ...practical, examBodies: [], durationMins: 5, steps }]);
  history.replaceState(null, "", "?id=swing");
  await import("./practical-player.ts");
}
const press = (name: string) => userEvent.click(getByRole(document.body, "button", { name }));
const best = () => stored.practicalResult("swing").read()?.score;

test("a reading is judged by the displayed number, not by its rounding error", async () => {
  await open(stopwatch);
  for (const _press of "...") await press("+ 0.1 s");
  await press("Stop / Record");
  expect(getByText(document.body, "Time: 0.3 s — target was 0.2 ± 0.1 s ✓")).toBeVisible();
  await press("Finish practical");
  expect(best()).toBe(1);
  expect(history.back).toHaveBeenCalledOnce();
});

test("an instrument stops at its maximum, and a worse attempt doesn't replace the best score", async () => {
  stored.practicalResult("swing").write({ practicalId: "swing", completedAt: 1, score: 0.5, totalSteps: 1 });
  await open(stopwatch);
  for (const _press of "............") await press("+ 0.1 s");
  expect(getByText(document.body, "1.0")).toBeVisible();
  await press("Stop / Record");
  await press("Finish practical");
  expect(best()).toBe(0.5);
});

test("wrong apparatus costs what right apparatus earned, but never more", async () => {
  await open(shelf, { id: "end", type: "summary", title: "Done" });
  for (const name of ["Bob", "Magnet", "Ammeter"]) await press(name);
  expect(getByRole(document.body, "button", { name: "Continue" })).toBeDisabled();
  await press("Check selection");
  await press("Continue");
  expect(getByText(document.body, "0%")).toBeVisible();
});

test("a step's operations work until the step is finished", async () => {
  await open(shelf, stopwatch);
  const { Player } = window as unknown as { Player: Record<string, (step?: string, id?: string) => void> };
  Player.goNext?.();
  Player.toggleApparatus?.("shelf", "bob");
  Player.stepReading?.("time");
  Player.checkApparatus?.("shelf");
  Player.checkApparatus?.("shelf");
  Player.goNext?.();
  Player.stepReading?.("time");
  Player.stopReading?.("time");
  Player.goNext?.();
  expect(best()).toBe(1);
});

test("an instrument runs while its button is held", async () => {
  vi.useFakeTimers();
  await open(stopwatch);
  const button = getByRole(document.body, "button", { name: "+ 0.1 s" });
  fireEvent.pointerDown(button, { button: 0 });
  vi.advanceTimersByTime(500);
  fireEvent.pointerUp(button);
  fireEvent.click(button, { detail: 1 });
  vi.advanceTimersByTime(1000);
  expect(getByText(document.body, "0.2")).toBeVisible();

  // Released outside the button, then pressed with the Enter key.
  fireEvent.pointerDown(button, { button: 0 });
  vi.advanceTimersByTime(410);
  fireEvent.pointerLeave(button);
  fireEvent.click(button, { detail: 0 });
  expect(getByText(document.body, "0.4")).toBeVisible();
  vi.useRealTimers();
});

test.each<Partial<PracticalStep>>([
  { type: "hologram" },
  { type: "mcq", mcq: { question: "Why?", options: [], explanation: "" } },
])("a step that can't be done can be skipped: %o", async (step) => {
  await open({ id: "new", type: "", title: "Look around", ...step });
  expect(getByRole(document.body, "heading", { name: "Look around" })).toBeVisible();
  await press("Finish practical");
  expect(best()).toBe(1);
});

test("leaving asks for confirmation once there is progress to lose", async () => {
  await open({ id: "intro", type: "intro", title: "Begin" }, shelf);
  await press("Continue");
  await press("Exit");
  await press("Stay");
  expect(history.back).not.toHaveBeenCalled();
  await press("Exit");
  await userEvent.click(getByRole(getByRole(document.body, "dialog"), "button", { name: "Exit" }));
  expect(history.back).toHaveBeenCalledOnce();
});

test("a practical without steps counts as not found", async () => {
  await open();
  expect(getByText(document.body, "Practical not found")).toBeVisible();
  expect(queryByRole(document.body, "button", { name: "Continue" })).toBeNull();
});
