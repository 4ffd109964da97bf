import { expect, test } from "./app.ts";

test("a grade survives a power cut one second later, and holding a key grades once", async ({ student }) => {
  const cards = ["Force?", "Work?", "Power?"].map((front) => ({ front, back: "Physics" }));
  await student.page.evaluate(
    (cards) => window.vazuzevu?.mutation.insertGeneratedFlashcards("Physics", cards),
    cards,
  );
  await student.open("/flashcards?subject=Physics&deck=ai-generated");
  const { keyboard } = student.page;
  await keyboard.press("Space");
  for (let repeat = 0; repeat < 5; repeat += 1) await keyboard.down("2");
  await keyboard.up("2");
  await expect(student.page.getByText("Card 2 of 3")).toBeVisible();

  await student.page.waitForTimeout(1000);
  await student.restartAfterKill();
  const boxes = await student.page.evaluate(async () =>
    (await window.vazuzevu?.query.listFlashcardsBySubject("Physics", "ai-generated"))?.map(({ box }) => box),
  );
  expect(boxes).toEqual([2, 1, 1]);
});
