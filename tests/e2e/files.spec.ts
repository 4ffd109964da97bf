import { expect, test } from "./app.ts";

test("work that was saved to a file comes back from it", async ({ page }) => {
  const saved = await page.evaluate(() =>
    window.vazuzevu?.backup.exportBackup("blue biro", { vazuzevu_theme: "dark" }),
  );
  const files = [saved?.filePath ?? ""];
  // The runner's own way hands over a copy, which has no place on the disk.
  const session = await page.context().newCDPSession(page);
  session.on("Page.fileChooserOpened", ({ backendNodeId }) =>
    session.send("DOM.setFileInputFiles", { files, backendNodeId }),
  );
  await session.send("Page.enable");
  await session.send("Page.setInterceptFileChooserDialog", { enabled: true });
  const restored = await page.evaluate(() => window.vazuzevu?.backup.importBackup("blue biro"));
  expect(restored).toMatchObject({ success: true, localState: { vazuzevu_theme: "dark" } });
});
