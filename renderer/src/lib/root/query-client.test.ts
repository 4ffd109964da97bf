import { expect, test, vi } from "vitest";
import { ApiError } from "../api/client.ts";
import { createQueryClient } from "./query-client.ts";

const tooSlow = new ApiError(0, null, "The server took too long to respond.");

test.each([
  [
    "a lost request is repeated once",
    new ApiError(0, null, "No connection. Check your internet and try again."),
    2,
  ],
  ["a timeout isn't followed by another one", tooSlow, 1],
  [
    "a timeout with a message of its own isn't either",
    new Error("Failed to load tickets", { cause: tooSlow }),
    1,
  ],
])("%s", async (_behaviour, failure, times) => {
  const queryFn = vi.fn().mockRejectedValue(failure);
  const reading = createQueryClient().fetchQuery({ queryKey: ["tickets"], queryFn, retryDelay: 0 });
  await expect(reading).rejects.toBe(failure);
  expect(queryFn).toHaveBeenCalledTimes(times);
});
