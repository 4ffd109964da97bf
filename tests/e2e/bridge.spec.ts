import { expect, test } from "./app.ts";

test("pages reach the question bank, and learn why a call was refused", async ({ page }) => {
  const answers = await page.evaluate(async () => [
    await window.vazuzevu?.query.countInstalledQuestions(),
    await window.vazuzevu?.query.getLocalBundle("").catch((failure: Error) => failure.message),
  ]);
  expect(answers).toEqual([0, expect.stringContaining("Invalid arguments for query:getLocalBundle")]);
});

test("the application's own keys reach the page as events, and not as keys", async ({ page }) => {
  const seen = await page.evaluateHandle(() => {
    const seen: string[] = [];
    window.vazuzevu?.onCommandPaletteToggle(() => seen.push("palette"));
    window.vazuzevu?.onNavigateSettings(() => seen.push("settings"));
    addEventListener("keydown", ({ key }) => key.length === 1 && seen.push(key));
    return seen;
  });
  for (const keys of ["Control+k", "Control+Alt+k", "Control+,", "k"]) await page.keyboard.press(keys);
  await expect.poll(() => seen.jsonValue()).toEqual(["palette", "k", "settings", "k"]);
});
