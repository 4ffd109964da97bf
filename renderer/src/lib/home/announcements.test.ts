import { expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { loadAnnouncements } from "./announcements.ts";

const news = [{ type: "tip", title: "Read the question twice", description: "" }];

test("announcements are fetched again after ten minutes, and a failed request shows none", async () => {
  const now = Date.parse("2026-10-05T09:00");
  vi.spyOn(Date, "now").mockReturnValue(now);
  const calls = answerRequests(() => (calls.length === 1 ? [200, { announcements: news }] : [503]));
  expect(await loadAnnouncements()).toEqual(news);
  vi.mocked(Date.now).mockReturnValue(now + 9 * 60_000);
  expect(await loadAnnouncements()).toEqual(news);
  expect(calls).toHaveLength(1);
  vi.mocked(Date.now).mockReturnValue(now + 11 * 60_000);
  expect(await loadAnnouncements()).toEqual([]);
  // The clock was an hour ahead and has been corrected.
  vi.mocked(Date.now).mockReturnValue(now - 60 * 60_000);
  await loadAnnouncements();
  expect(calls).toHaveLength(3);
});
