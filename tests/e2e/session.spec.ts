import { PAGE_HOST } from "../../main/shell/addresses.ts";
import { expect, test } from "./app.ts";

test("a student stays signed in over a restart, and an expired session renews itself", async ({
  student,
}) => {
  await student.restart();
  await student.open("/");
  await fetch(`${student.api}/switches?tokens=expired`);
  const statuses = await student.page.evaluate(async (api) => {
    const answers = await Promise.all([fetch(`${api}/profile`), fetch(`${api}/me/attempts?limit=1`)]);
    return answers.map(({ status }) => status);
  }, student.api);
  expect(statuses).toEqual([200, 200]);
  expect(student.page.url()).toBe(`${PAGE_HOST}/`);
});

test("a new computer begins with the introduction", async ({ page }) => {
  await page.waitForURL("**/onboarding/carousel");
});
