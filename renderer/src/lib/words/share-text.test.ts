import { expect, test, vi } from "vitest";
import { shareText } from "./share-text.ts";

test.each([
  ["copied", "a sheet that doesn't open, as the press was too long ago", "NotAllowedError"],
  ["dismissed", "a sheet that the student closes", "AbortError"],
  ["failed", "a sheet whose target fails", "DataError"],
])("%s: %s", async (outcome, _case, name) => {
  const clipboardWriteText = vi.fn(async () => true);
  vi.stubGlobal("vazuzevu", { clipboardWriteText });
  vi.stubGlobal("navigator", { share: () => Promise.reject(new DOMException("", name)) });
  expect(await shareText("Join us")).toBe(outcome);
  expect(clipboardWriteText).toHaveBeenCalledTimes(outcome === "copied" ? 1 : 0);
});
