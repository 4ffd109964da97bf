import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { test as base, expect } from "./app.ts";
import { type RunningApp, startApp } from "./running-app.ts";

const isInstalled = (program: string) => !spawnSync(program, ["--version"]).error;

/** The application in a real window on a virtual display. */
const test = base.extend<{ display: string; app: RunningApp }>({
  // biome-ignore lint/correctness/noEmptyPattern: the runner reads from the pattern what a fixture needs.
  display: async ({}, use) => {
    test.skip(!isInstalled("Xvfb"), "needs Xvfb");
    const args = ["-displayfd", "3", "-screen", "0", "1366x768x24"];
    const server = spawn("Xvfb", args, { stdio: ["ignore", "ignore", "ignore", "pipe"] });
    const [number] = await once(server.stdio[3] as NodeJS.ReadableStream, "data");
    await use(`:${String(number).trim()}`);
    server.kill();
  },
  app: async ({ display }, use) => {
    const app = await startApp({ VAZUZEVU_HEADLESS: "", DISPLAY: display });
    await use(app);
    await app.end();
  },
});

test("the window keeps its position and size after a restart, and has a minimum size", async ({ app }) => {
  const place = () => app.page.evaluate(() => [screenX, screenY, outerWidth, outerHeight]);
  // If the display is lower than the window's usual height, the title bar must still be reachable. Older browsers leave
  // room for two.
  await expect.poll(async () => String(await place())).toMatch(/^43,40,1280,(728|688)$/);

  await moveWindow(app, { left: 60, top: 40, width: 700, height: 300 });
  await expect.poll(place).toEqual([60, 40, 960, 640]);

  await moveWindow(app, { left: 200, top: 90, width: 1100, height: 660 });
  expect(await app.close()).toBe(0);
  await app.restart();
  await expect.poll(place).toEqual([200, 90, 1100, 660]);
});

test("going back loads the page again, so it never shows a previous student's data", async ({ app }) => {
  const isAsLeft = () => app.page.evaluate(() => "isAsLeft" in window);
  await app.open("/onboarding/carousel");
  await app.page.evaluate(() => Object.assign(window, { isAsLeft: true }));
  expect(await isAsLeft()).toBe(true);
  await app.open("/help");
  await app.page.goBack();
  await expect.poll(isAsLeft).toBe(false);
});

test("a second start brings a minimised window back", async ({ display, app }) => {
  test.skip(!isInstalled("openbox"), "needs a window manager (openbox)");
  const manager = spawn("openbox", { env: { ...process.env, DISPLAY: display } });
  const state = async () => (await windowOf(app)).bounds.windowState;
  await expect
    .poll(async () => {
      await moveWindow(app, { windowState: "minimized" });
      return state();
    })
    .toBe("minimized");
  await app.startSecond();
  await expect.poll(state).toBe("normal");
  manager.kill();
});

async function moveWindow(app: RunningApp, bounds: object) {
  const { session, windowId } = await windowOf(app);
  await session.send("Browser.setWindowBounds", { windowId, bounds });
}

async function windowOf({ page }: RunningApp) {
  const session = await page.context().newCDPSession(page);
  return { session, ...(await session.send("Browser.getWindowForTarget")) };
}
