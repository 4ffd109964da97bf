import { spawn } from "node:child_process";

const TIMEOUT_MS = 3000;

/** The system's command for opening links. The link is one argument and never part of a shell command. */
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
      // The message leaves out the link, which may contain a token: errors are logged and reported.
      code === 0
        ? resolve()
        : reject(new Error(`The system could not open a link: ${command} ended with ${code}`)),
    );
    // Some of these commands run as long as the browser that they start.
    setTimeout(resolve, TIMEOUT_MS).unref();
    opener.unref();
  });
}
