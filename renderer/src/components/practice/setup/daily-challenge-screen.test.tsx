import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question, running } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { DailyChallengeScreen } from "./daily-challenge-screen.tsx";

beforeEach(() => {
  stored.userStats.write({ subjects: ["Physics"] });
});

const start = () => userEvent.click(screen.getByRole("button", { name: "Start Challenge" }));

test("the challenge is done once it was started, until the next day begins in UTC", async () => {
  vi.useFakeTimers({ now: new Date("2026-10-05T23:30:00Z"), toFake: ["Date"] });
  const { address, unmount } = renderPage(<DailyChallengeScreen />);
  await start();
  expect(address()).toBe("/test-taking");
  unmount();
  const { unmount: leave } = renderPage(<DailyChallengeScreen />);
  expect(screen.getByText("Today's challenge is done")).toBeVisible();
  leave();
  vi.setSystemTime(new Date("2026-10-06T00:00:00Z"));
  renderPage(<DailyChallengeScreen />);
  expect(screen.getByRole("button", { name: "Start Challenge" })).toBeVisible();
  vi.useRealTimers();
});

test("a daily challenge that didn't start can still be taken", async () => {
  stored.activeTest.write(running({ Physics: [question("1", 0)] }));
  const { address } = renderPage(<DailyChallengeScreen />);
  await start();
  await userEvent.click(screen.getByRole("button", { name: "Resume" }));
  expect(address()).toBe("/test-taking");
  expect(stored.dailyChallenge.read()).toEqual({});
});
