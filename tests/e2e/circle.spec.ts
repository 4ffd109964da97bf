import { expect, test } from "./app.ts";

test("after answering, students can read and write explanations, and a lost connection keeps their draft", async ({
  student,
}) => {
  const { page } = student;
  await page.getByRole("link", { name: "Circle" }).click();
  const today = page.getByRole("region", { name: "Question of the day" });
  await today.getByRole("radio", { name: /^C/ }).click();
  await expect(today).toContainText("The answer is D");
  await today.getByRole("button", { name: "See 2 explanations" }).click();

  const box = page.getByRole("textbox");
  await box.fill("Twice as long and half as thick");
  await box.press("Control+Enter");
  const own = page.getByRole("article", { name: "Reply by Amara" });
  await expect(own).toContainText("Answer: C");
  await expect(box).toHaveValue("");

  await student.disconnect();
  await box.fill("So it was D");
  await box.press("Control+Enter");
  await expect(page.getByText("You're offline. Try again when you have a connection.")).toBeVisible();
  await expect(box).toHaveValue("So it was D");
  await expect(own).toHaveCount(1);

  await student.restart();
  await student.open("/circle/");
  await expect(student.page.getByText("Couldn't refresh. Showing what was here last.")).toBeVisible();
  await expect(student.page.getByRole("article").first()).toBeVisible();
});

test("long names, tables and formulas don't make the page wider than the window", async ({ student }) => {
  const { page } = student;
  const name = "Oluwaseunadebayo".repeat(8);
  const table = `<table><tr>${"<td>Concentration</td>".repeat(12)}</tr></table>`;
  const formula = String.raw`\[\text{${name}}\]`;
  await page.route("**/community/app/**", async (route) => {
    // The server closes idle connections, sometimes just as one is used again.
    const response = await route.fetch({ maxRetries: 3 });
    const body = (await response.text())
      .replaceAll(/"name":"[^"]+"/g, `"name":"${name}"`)
      .replaceAll(/"text":"A uniform copper wire[^"]+"/g, JSON.stringify({ text: table }).slice(1, -1))
      .replaceAll(/(?<="(?:title|body)":)"[^"\\]+"/g, () => JSON.stringify(formula))
      .replaceAll(/"text":"[^"]*R[^"]*"/g, `"text":"${name}"`);
    await route.fulfill({ response, body });
  });
  const isWithin = () => page.evaluate(() => document.documentElement.scrollWidth <= window.innerWidth);

  await student.open("/circle/");
  const today = page.getByRole("region", { name: "Question of the day" });
  await expect(today.getByRole("cell").first()).toBeVisible();
  await today.getByRole("radio").first().click();
  // The percentage must stay on one line, even if its option takes several.
  const share = await today.getByText("53%").boundingBox();
  expect(share?.height).toBeLessThan(30);
  expect(await isWithin()).toBe(true);
  await page
    .getByRole("link", { name: /^\d+ replies$/ })
    .first()
    .click();
  await expect(page.getByRole("article", { name: /^Reply by/ }).first()).toBeVisible();
  expect(await isWithin()).toBe(true);
  for (const path of ["/circle/groups/", "/circle/hub/?slug=physics"]) {
    await student.open(path);
    await expect(page.getByText(name).first()).toBeVisible();
    expect(await isWithin()).toBe(true);
  }
  await page.unrouteAll({ behavior: "wait" });
});
