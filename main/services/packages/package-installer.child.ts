import { join } from "node:path";
import { silentLog as log } from "#tests/fake-application.ts";
import { openQuestionBank } from "../../db/connection.ts";
import { downloadPackage } from "./package-downloader.ts";
import { finalPath } from "./package-files.ts";
import { installPackage } from "./package-installer.ts";

/* Downloads and installs one package in a separate process, which tests kill halfway. */

const [userData = "", url = "", packageKey = "", workerPath = ""] = process.argv.slice(2);
const databasePath = join(userData, "vazuzevu.db");
const bank = openQuestionBank(databasePath);
const slug = "biology";
const onProgress = () => {};

process.send?.("downloading");
await downloadPackage({ userData, slug, url, fetch, log, onProgress });
process.send?.("installing");
const start = { filePath: finalPath(userData, slug), packageKey, slug, databasePath };
await installPackage({ bank, slug, workerPath, start, log, onProgress });
process.send?.("installed");
