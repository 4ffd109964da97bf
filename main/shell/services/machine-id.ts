import { execFile } from "node:child_process";
import { readFile } from "node:fs/promises";
import { hostname } from "node:os";
import { promisify } from "node:util";

const run = promisify(execFile);

/** The system's identifier of this computer. The server identifies computers by it, so its format must not change. */
export async function machineId() {
  const id = await (readers[process.platform as keyof typeof readers] ?? readers.linux)();
  return id.trim().toLowerCase();
}

const readers = {
  async win32() {
    const cryptography = "HKEY_LOCAL_MACHINE\\SOFTWARE\\Microsoft\\Cryptography";
    const { stdout } = await run("reg", ["query", cryptography, "/v", "MachineGuid"], { windowsHide: true });
    return stdout.split("REG_SZ")[1] ?? "";
  },
  async darwin() {
    const { stdout } = await run("ioreg", ["-rd1", "-c", "IOPlatformExpertDevice"]);
    return /"IOPlatformUUID" = "([^"]+)"/.exec(stdout)?.[1] ?? "";
  },
  async linux() {
    for (const file of ["/var/lib/dbus/machine-id", "/etc/machine-id"]) {
      const id = await readFile(file, "utf8").catch(() => "");
      if (id) return id;
    }
    return hostname();
  },
};
