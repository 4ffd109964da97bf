import { expect, test } from "./app.ts";

test("an answer leads to the explanations, one's own words among them, and no line that breaks loses any", async ({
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
