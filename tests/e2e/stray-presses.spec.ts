import type { Page } from "@playwright/test";
import { expect, test } from "./app.ts";
import { holdEnter } from "./hold-enter.ts";

test("a double click or a held Enter advances only one step in lessons, flashcards and the start of an exam", async ({
  student,
}) => {
  test.slow();
  const { page } = student;
  const button = (name: string | RegExp) => page.getByRole("button", { name });

  await student.open("/learn/v2/lesson/?id=phy-1-meter-units");
  const place = page.getByRole("progressbar", { name: "Progress" });
  const onwards = button(/^(Continue|Skip for now)$/);
  for (let step = 1; step < 11; step += 1) {
    await expect(place).toHaveAttribute("aria-valuetext", `Step ${step} of 11`);
    if (step % 2 === 0) await holdEnter(onwards);
    else await onwards.dblclick();
  }
  await holdEnter(button("See how you did"));
  await expect(page.getByRole("heading", { name: "Not finished yet" })).toBeVisible();

  await student.open("/learn/v2/flashcards/");
  await button(/^What your meter counts/).dblclick();
  for (const card of [1, 2]) {
    await expect(page.getByText(`Card ${card} of 4`)).toBeVisible();
    await button(/^Show answer/).dblclick();
    await page.getByRole("radio", { name: "Good" }).dblclick();
  }
  await expect(page.getByText("Card 3 of 4")).toBeVisible();
  await holdEnter(button("Show the answer"));
  await expect(button("Show the question side")).toBeVisible();

  await installSubjects(page);
  await student.open("/mock");
  for (const subject of ["Biology", "Chemistry", "Physics"]) await button(subject).dblclick();
  await holdEnter(button("Start mock exam"), button("Start exam"));
  await expect(button("Start exam")).toBeVisible();
  await button("Start exam").dblclick();
  await expect(page.getByRole("heading", { name: /^Question 1 of/ })).toBeVisible();
  // This button stays on the screen, so each click counts.
  await button("Next").click({ clickCount: 5 });
  await expect(page.getByRole("heading", { name: /^Question 6 of/ })).toBeVisible();
});

const installSubjects = (page: Page) =>
  page.evaluate(async () => {
    const { query, mutation } = window.vazuzevu as NonNullable<typeof window.vazuzevu>;
    for (const slug of ["english-language", "biology", "chemistry", "physics"])
      await mutation.installSubjectBundle(slug, (await query.getLocalBundle(slug)) ?? {});
  });
