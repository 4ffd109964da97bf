import { expect, test } from "./app.ts";

test("pages reach the question bank, and learn why a call was refused", async ({ page }) => {
  const answers = await page.evaluate(async () => [
    await window.vazuzevu?.query.countInstalledQuestions(),
    await window.vazuzevu?.query.getLocalBundle("").catch((failure: Error) => failure.message),
  ]);
  expect(answers).toEqual([0, expect.stringContaining("Invalid arguments for query:getLocalBundle")]);
});
