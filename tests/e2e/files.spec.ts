import { expect, test } from "./app.ts";
import { waitForFlags } from "./running-app.ts";
import { signIn } from "./signed-in.ts";

test("a backup file restores the student's work after all data on the computer was cleared", async ({
  student,
}) => {
  const { page } = student;
  const button = (name: string) => page.getByRole("button", { name });
  const cards = () => page.evaluate(() => localStorage.getItem("vazuzevu_flashcards_biology"));
  // Longer than one message between the page and the main process.
  const own = JSON.stringify([{ q: "Osmosis?", a: "💧é".repeat(200_000) }]);
  await page.evaluate((own) => localStorage.setItem("vazuzevu_flashcards_biology", own), own);
  await student.open("/settings?section=storage");
  const download = page.waitForEvent("download");
  await button("Back up my data").click();
  await page.getByLabel("Backup password").fill("blue biro");
  await button("Save backup").click();
  await expect(page.getByText(/^Backup saved( to |\.)/)).toBeVisible();
  // The page can't name the file in older browsers.
  const file = await (await download).path();

  await button("Clear all data on this computer").click();
  await button("Clear everything").click();
  await page.waitForURL("**/onboarding/carousel");
  await waitForFlags(page);
  expect(await cards()).toBeNull();

  await signIn(student);
  await student.open("/settings?section=storage");
  // Playwright's `setFiles` passes a copy without a path, but the application reads the chosen file by its path.
  const session = await page.context().newCDPSession(page);
  session.on("Page.fileChooserOpened", ({ backendNodeId }) =>
    session.send("DOM.setFileInputFiles", { files: [file], backendNodeId }),
  );
  await session.send("Page.enable");
  await session.send("Page.setInterceptFileChooserDialog", { enabled: true });
  await button("Restore from a backup").click();
  await page.getByLabel("Backup password").fill("blue biro");
  await button("Choose file").click();
  await expect(page.getByText("Backup restored. Reloading…")).toBeVisible();
  expect(await cards()).toBe(own);
});
