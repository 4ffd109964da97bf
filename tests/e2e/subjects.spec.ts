import { expect, test } from "./app.ts";

test("a download resumes after quitting, an update replaces the questions, and the subject works offline", async ({
  student,
}) => {
  test.slow();
  const set = (switches: string) => fetch(`${student.api}/switches?${switches}`);
  const see = (text: string | RegExp) => expect(student.page.getByText(text).first()).toBeVisible();
  const subject = () =>
    student.page.getByRole("listitem").filter({ has: student.page.getByText("Biology", { exact: true }) });
  const download = () =>
    subject()
      .getByRole("button", { name: /^Download/ })
      .click();

  await student.open("/subject-manager");
  await see("Server connected");
  const [questions] = (await subject().textContent())?.match(/\d+ questions/) ?? [];
  // Slow, so that the test can quit in the middle and read the messages.
  await set("cut=40000&delay=1000");
  await download();
  await see(/^Downloading 39 KB of/);
  await student.restart();

  await set("delay=3000");
  await student.open("/subject-manager");
  await download();
  await see("Resuming from 39 KB…");
  await set("delay=0");
  await see(`Biology ready — ${questions} installed`);

  await set("publish=biology&questions=100");
  await student.page.getByRole("button", { name: "Check Updates" }).click();
  await see("1 subject has an update available");
  await student.page.getByRole("button", { name: "Update Biology" }).click();
  await see("Biology ready — 100 questions installed");
  await see(/^1 subject installed · 100 questions/);

  await student.disconnect();
  await student.restart();
  await student.open("/subject-manager");
  await see("Offline — cached catalog");
  await see(/^1 subject installed · 100 questions/);
  await student.open("/test-setup?subject=Biology");
  await student.page.getByRole("button", { name: "Start test" }).click();
  await expect(student.page.getByRole("heading", { name: /^Question 1/ })).toBeVisible();
});
