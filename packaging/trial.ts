// Entry point of trial packages: starts the local API, with its database beside the student's data, then the application.
import { spawn } from "node:child_process";
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { LOCAL_API_PORT } from "#common/settings.ts";
import { runSettings } from "../main/services/run-settings.ts";

const folder = fileURLToPath(new URL("..", import.meta.url));
const { userData } = runSettings(folder, process.env);
const port = String((await freePort(LOCAL_API_PORT)) ?? (await freePort(0)));
const api = spawn(process.execPath, [join(folder, "dist/local-api.js"), "--trial"], {
  cwd: folder,
  env: { ...process.env, VAZUZEVU_USER_DATA: userData, VAZUZEVU_LOCAL_API_PORT: port },
  stdio: ["ignore", "ignore", "ignore", "ipc"],
});
process.once("exit", () => api.kill());

process.env.VAZUZEVU_LOCAL_API_PORT = port;
await import(new URL("main.js", import.meta.url).href);

async function freePort(wanted: number) {
  const server = createServer().listen(wanted, "127.0.0.1");
  try {
    await once(server, "listening");
    return (server.address() as AddressInfo).port;
  } catch {
    return null;
  } finally {
    server.close();
  }
}
