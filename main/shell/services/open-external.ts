import { spawn } from "node:child_process";

const PATIENCE_MS = 3000;

/** The system's own opener, which is given the link as one argument and never through a command line. */
const OPENERS: Partial<Record<NodeJS.Platform, string[]>> = {
  win32: ["rundll32", "url.dll,FileProtocolHandler"],
  darwin: ["open"],
};

export function openExternal(url: string): Promise<void> {
  const [command = "", ...args] = OPENERS[process.platform] ?? ["xdg-open"];
  return new Promise((resolve, reject) => {
    const opener = spawn(command, [...args, url], { stdio: "ignore", detached: true });
    opener.once("error", reject);
    opener.once("exit", (code) =>
      // Without the link: failures are logged and reported, and a link may hold a student's key to something.
      code === 0
        ? resolve()
        : reject(new Error(`The system could not open a link: ${command} ended with ${code}`)),
    );
    // Some openers live as long as the browser that they start.
    setTimeout(resolve, PATIENCE_MS).unref();
    opener.unref();
  });
}
