// Opens the application with live reload.
import "./node-version.mjs";
import { createServer } from "vite";
import { buildMain } from "./build-main.mjs";
import { runApplication } from "./run-application.mjs";

await buildMain();
const pages = await createServer({ configFile: "renderer/vite.config.ts" });
await pages.listen();
process.exitCode = await runApplication({ ...process.env, VAZUZEVU_RENDERER: "development" });
await pages.close();
