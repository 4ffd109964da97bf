import { expect, test } from "./app.ts";

test("the sidebar collapses in a narrow window, and the student's choice survives a restart", async ({
  student,
}) => {
  await student.page.setViewportSize({ width: 1280, height: 768 });
  await student.open("/nowhere");
  const rail = () => student.page.getByRole("navigation", { name: "Main" });
  const contentStart = () =>
    student.page.locator("#main-content").evaluate((content) => getComputedStyle(content).paddingLeft);
  await expect(student.page.getByRole("heading", { name: "This page isn't here" })).toBeVisible();
  await expect(rail().getByText("Learn")).toBeVisible();

  await student.page.setViewportSize({ width: 1000, height: 768 });
  await expect(rail().getByText("Learn")).toBeHidden();
  await expect.poll(contentStart).toBe("112px");

  await student.page.setViewportSize({ width: 1280, height: 768 });
  await rail().getByRole("button", { name: "Collapse sidebar" }).click();
  await student.restart();
  await student.page.setViewportSize({ width: 1280, height: 768 });
  await student.open("/nowhere");
  await expect(rail()).toHaveAttribute("data-collapsed", "true");
  await expect.poll(contentStart).toBe("112px");
});

test("with large text the sidebar stays, and no page scrolls sideways", async ({
  student: { page, open },
}) => {
  // The smallest window, at a zoom of 200%.
  await page.setViewportSize({ width: 480, height: 320 });
  for (const route of ["/", "/tests", "/review", "/settings", "/notes"]) {
    await open(route);
    await expect(page.getByRole("link", { name: "Settings" })).toBeInViewport({ ratio: 1 });
    const overflow = await page.evaluate(() => document.body.scrollWidth - document.body.clientWidth);
    expect(overflow, route).toBe(0);
  }
  await open("/");
  await expect(page.getByRole("button", { name: /^Sync:/ })).toBeInViewport({ ratio: 1 });
});

test("the first Tab skips the sidebar, and a lost connection shows a status message", async ({ student }) => {
  await student.open("/nowhere");
  const skip = student.page.getByRole("link", { name: "Skip to content" });
  await expect(skip).toBeAttached();
  await student.page.keyboard.press("Tab");
  await expect(skip).toBeFocused();
  await student.page.keyboard.press("Enter");
  await student.page.keyboard.press("Tab");
  await expect(student.page.getByRole("link", { name: "Go to Home" })).toBeFocused();

  await student.page.context().setOffline(true);
  await expect(student.page.getByRole("status", { name: /^Offline\. Everything downloaded/ })).toBeVisible();
});
