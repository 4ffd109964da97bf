/**
 * Saves screenshots of routes in both themes, for a student with two weeks of study:
 *   npm run look -- /tests /plan
 *   npm run look -- --flags=older-screens --width=960 /learn
 *   npm run look -- --legacy /features/student/profile/help/help
 */
import { mkdirSync } from "node:fs";
import { parseArgs } from "node:util";
import { startApp } from "../tests/e2e/running-app.ts";
import { letThemStudy, signIn } from "../tests/e2e/signed-in.ts";

const { values: wanted, positionals: routes } = parseArgs({
  options: {
    flags: { type: "string", default: "all-on" },
    width: { type: "string", default: "1366" },
    legacy: { type: "boolean" },
  },
  allowPositionals: true,
});
mkdirSync("looks", { recursive: true });

const app = await startApp(wanted.legacy ? { VAZUZEVU_RENDERER: "legacy" } : {});
try {
  await app.page.setViewportSize({ width: Number(wanted.width), height: 768 });
  await fetch(`${app.api}/switches?flags=${wanted.flags}`);
  await signIn(app);
  // Legacy pages open the question bank themselves.
  if (wanted.legacy) await app.page.evaluate(() => window.vazuzevu?.db.init());
  await letThemStudy(app);
  for (const route of routes.length > 0 ? routes : ["/"]) {
    for (const theme of ["light", "dark"] as const) await look(route, theme);
  }
} finally {
  await app.end();
}

async function look(route: string, theme: "light" | "dark") {
  const { page } = app;
  await page.evaluate((theme) => localStorage.setItem("vazuzevu_theme", theme), theme);
  await page.emulateMedia({ colorScheme: theme, reducedMotion: "reduce" });
  await app.open(route);
  await page.waitForLoadState("networkidle");
  const path = `looks/${route.replaceAll(/[^\w-]+/g, "-").replace(/^-|-$/g, "") || "home"}-${theme}.png`;
  await page.screenshot({ path });
  console.log(path);
}
