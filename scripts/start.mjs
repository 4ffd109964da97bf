// Builds everything, starts the local API and opens the application; both end together.
import { spawn } from "node:child_process";
import { once } from "node:events";

const env = { ...process.env };
await once(run("scripts/build.mjs"), "exit").then(([code]) => code && process.exit(code));

if (process.platform === "linux" && !env.DISPLAY && !env.WAYLAND_DISPLAY) {
  console.log("There is no display here, so Vazuzevu runs without a window.");
  console.log("To see its screens as pictures: npm run look -- / /tests");
  env.VAZUZEVU_HEADLESS = "1";
}
const api = run("dist/local-api.js");
const app = run("dist/main.js");
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => app.kill(signal));
const [code] = await once(app, "exit");
api.kill();
process.exitCode = code ?? 1;

function run(script) {
  return spawn(process.execPath, [script], { env, stdio: "inherit" });
}
