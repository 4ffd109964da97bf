// Builds everything and opens the application.
import "./build.mjs";
import { runApplication } from "./run-application.mjs";

process.exitCode = await runApplication();
