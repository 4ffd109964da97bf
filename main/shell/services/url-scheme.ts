import { execFile } from "node:child_process";
import { mkdir, readFile, writeFile } from "node:fs/promises";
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
  const [program = "", ...rest] = command;
  const entry = [
    "[Desktop Entry]",
    "Type=Application",
    // The one file of a student belongs in their menu, as long as it is there; a run from the sources doesn't.
    ...(rest.length === 0 ? [`TryExec=${program}`, "Categories=Education;"] : ["NoDisplay=true"]),
    `Name=${appName}`,
    `Exec=${command.map(quoteForDesktopEntry).join(" ")} %u`,
    `Icon=${icon}`,
    `StartupWMClass=${appName}`,
    `MimeType=x-scheme-handler/${scheme};`,
    "",
  ];
  const file = join(folder, `${appId}.desktop`);
  // It takes a small computer a while, and each start would do the same.
  if ((await readFile(file, "utf8").catch(() => "")) === entry.join("\n")) return;
  await mkdir(folder, { recursive: true });
  await writeFile(file, entry.join("\n"));
  await run("xdg-mime", ["default", `${appId}.desktop`, `x-scheme-handler/${scheme}`]);
}

/** Quoted by the entry's own rules, in which a percent sign begins a field; some openers read plain words only. */
function quoteForDesktopEntry(word: string) {
  if (/^[\w./+-]+$/.test(word)) return word;
  const escaped = word.replace(/["`$\\]/g, "\\$&").replaceAll("\\", "\\\\");
  return `"${escaped.replaceAll("%", "%%")}"`;
}

async function registerOnWindows({ appName }: ShellOptions, scheme: string, command: string[]) {
  const key = `HKCU\\Software\\Classes\\${scheme}`;
  const open = [...command, "%1"].map((word) => `"${word}"`).join(" ");
  const known = await run("reg", ["query", `${key}\\shell\\open\\command`, "/ve"]).catch(() => null);
  if (known?.stdout.includes(open)) return;
  await run("reg", ["add", key, "/ve", "/d", `URL:${appName}`, "/f"]);
  await run("reg", ["add", key, "/v", "URL Protocol", "/d", "", "/f"]);
  await run("reg", ["add", `${key}\\shell\\open\\command`, "/ve", "/d", open, "/f"]);
}
