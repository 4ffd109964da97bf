import { execFile } from "node:child_process";
import { mkdir, writeFile } from "node:fs/promises";
import { homedir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import type { ShellOptions } from "../interface.ts";

const run = promisify(execFile);

/** Makes links of the scheme start the command. macOS takes schemes from an application's bundle only. */
export async function registerUrlScheme(options: ShellOptions, scheme: string, command: string[]) {
  try {
    if (process.platform === "linux") await registerOnLinux(options, scheme, command);
    else if (process.platform === "win32") await registerOnWindows(options, scheme, command);
    else return false;
    return true;
  } catch {
    return false;
  }
}

async function registerOnLinux({ appId, appName, icon }: ShellOptions, scheme: string, command: string[]) {
  const folder = join(process.env.XDG_DATA_HOME || join(homedir(), ".local/share"), "applications");
  const entry = [
    "[Desktop Entry]",
    "Type=Application",
    `Name=${appName}`,
    `Exec=${command.map(quoteForDesktopEntry).join(" ")} %u`,
    `Icon=${icon}`,
    `StartupWMClass=${appName}`,
    `MimeType=x-scheme-handler/${scheme};`,
    "",
  ];
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, `${appId}.desktop`), entry.join("\n"));
  await run("xdg-mime", ["default", `${appId}.desktop`, `x-scheme-handler/${scheme}`]);
}

/** Quoted by the entry's own rules, in which a percent sign begins a field. */
const quoteForDesktopEntry = (word: string) =>
  `"${word
    .replace(/["`$\\]/g, "\\$&")
    .replaceAll("\\", "\\\\")
    .replaceAll("%", "%%")}"`;

async function registerOnWindows({ appName }: ShellOptions, scheme: string, command: string[]) {
  const key = `HKCU\\Software\\Classes\\${scheme}`;
  const open = [...command, "%1"].map((word) => `"${word}"`).join(" ");
  await run("reg", ["add", key, "/ve", "/d", `URL:${appName}`, "/f"]);
  await run("reg", ["add", key, "/v", "URL Protocol", "/d", "", "/f"]);
  await run("reg", ["add", `${key}\\shell\\open\\command`, "/ve", "/d", open, "/f"]);
}
