import { execFile } from "node:child_process";
import { mkdir, readFile, writeFile } from "node:fs/promises";
import { homedir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import type { ShellOptions } from "../interface.ts";

const run = promisify(execFile);

/** Registers a command for links of the scheme. Not possible on macOS, which reads schemes from app bundles only. */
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
    // An AppImage gets an entry in the menu, which disappears with its file; a run from the sources gets none.
    ...(rest.length === 0 ? [`TryExec=${program}`, "Categories=Education;"] : ["NoDisplay=true"]),
    `Name=${appName}`,
    `Exec=${command.map(quoteForDesktopEntry).join(" ")} %u`,
    `Icon=${icon}`,
    `StartupWMClass=${appName}`,
    `MimeType=x-scheme-handler/${scheme};`,
    "",
  ];
  const file = join(folder, `${appId}.desktop`);
  // Registering is slow on small computers, so it is skipped if nothing changed.
  if ((await readFile(file, "utf8").catch(() => "")) === entry.join("\n")) return;
  await mkdir(folder, { recursive: true });
  await writeFile(file, entry.join("\n"));
  await run("xdg-mime", ["default", `${appId}.desktop`, `x-scheme-handler/${scheme}`]);
}

/** Quotes a word for a desktop entry, where "%" starts a field code. Plain words stay unquoted for simple parsers. */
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
