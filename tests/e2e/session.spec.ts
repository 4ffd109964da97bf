import { STUDENT } from "../../local-api/seed.ts";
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

test("a student who signs in on another computer is told so here, and signs in again", async ({
  student,
}) => {
  await student.open("/subject-manager");
  await fetch(`${student.api}/auth/login`, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify(STUDENT),
  });
  await student.page
    .getByRole("button", { name: /^Download/ })
    .first()
    .click();
  const reason = student.page.getByText("Signed out because this account signed in on another device.");
  await expect(reason.first()).toBeVisible();
  await student.page.getByRole("link", { name: "Sign in" }).first().click();
  await student.page.getByLabel("Email address").fill(STUDENT.email);
  await student.page.getByLabel("Password", { exact: true }).fill(STUDENT.password);
  await student.page.getByRole("button", { name: "Sign in", exact: true }).click();
  await student.page.waitForURL(`${PAGE_HOST}/`);
  await expect(student.page.getByRole("link", { name: "Sign in" })).toHaveCount(0);
});
