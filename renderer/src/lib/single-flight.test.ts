import { expect, test } from "vitest";
import { singleFlight } from "./single-flight.ts";

test("concurrent callers share one run, and a failed run is repeated by the next call", async () => {
  let runs = 0;
  const work = singleFlight(async () => {
    runs++;
    if (runs === 1) throw new Error("offline");
    return runs;
  });
  expect(await Promise.allSettled([work(), work()])).toMatchObject([
    { status: "rejected" },
    { status: "rejected" },
  ]);
  expect(await Promise.all([work(), work()])).toEqual([2, 2]);
});
