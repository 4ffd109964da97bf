import { expect, test } from "vitest";
import { type AppNotification, addressOf, notificationTime } from "./notifications.ts";

const pointing = (route?: string, routeParams?: AppNotification["routeParams"]) =>
  addressOf({ id: "1", title: "", body: "", read: true, createdAt: "", route, routeParams });

test.each([
  ["practice", { subject: "Further Mathematics" }, "/tests?subject=Further%20Mathematics"],
  ["practice", undefined, "/tests"],
  ["lesson", { id: "bio 1" }, "/learn/v2/lesson/?id=bio%201"],
  ["lesson", undefined, "/learn"],
  ["circle", { id: "p1" }, "/circle/post/?id=p1"],
  ["circle", undefined, "/circle/"],
  ["ticket", { id: "t1" }, "/ticket?id=t1"],
  ["notifications", undefined, "/?inbox=1"],
  ["constructor", undefined, undefined],
  [undefined, undefined, undefined],
])("the route %s with %o leads to %s", (route, params, address) => {
  expect(pointing(route, params)).toBe(address);
});

test("a notification's time is less precise the older it is", () => {
  const now = new Date(2026, 2, 12, 12);
  const hoursAgo = (hours: number) =>
    notificationTime(new Date(now.getTime() - hours * 3_600_000).toISOString(), now.getTime());
  expect(hoursAgo(23)).toMatch(/^1:00\sPM$/);
  expect([hoursAgo(30), hoursAgo(72), hoursAgo(240)]).toEqual(["Yesterday", "Monday", "Mar 2"]);
});
