import { createRequire } from "node:module";

/** The system's own identifier of this computer, as it is. */
export function machineId(): Promise<string> {
  const { machineId } = createRequire(import.meta.url)("node-machine-id") as typeof import("node-machine-id");
  return machineId(true);
}
