// Runs the built application with the local API, until the application ends.
import { spawn } from "node:child_process";
import { once } from "node:events";

export async function runApplication(env = process.env) {
  const environment = { ...env };
  if (process.platform === "linux" && !env.DISPLAY && !env.WAYLAND_DISPLAY) {
    console.log("There is no display here, so Vazuzevu runs without a window.");
    console.log("To see its screens as pictures: npm run look -- / /tests");
    environment.VAZUZEVU_HEADLESS = "1";
  }
  const run = (script, ...link) =>
    spawn(process.execPath, [script], {
      env: environment,
      stdio: ["inherit", "inherit", "inherit", ...link],
    });
  const api = run("dist/local-api.js", "ipc");
  const app = run("dist/main.js");
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => app.kill(signal));
  const [code] = await once(app, "exit");
  api.kill();
  return code ?? 1;
}
