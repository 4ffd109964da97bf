import type { SecureBridge, VazuzevuBridge } from "../../../main/contract.ts";

declare global {
  interface Window {
    readonly vazuzevu?: VazuzevuBridge;
    readonly vazuzevuSecure?: SecureBridge;
  }
}

/** The connection to the main process; undefined if the page runs outside the application. */
export const bridge = () => window.vazuzevu;

/** For calls that need the main process: throws an error with a clear message if there is none. */
export function requireBridge(): VazuzevuBridge {
  if (!window.vazuzevu) throw new Error("This needs the Vazuzevu desktop app.");
  return window.vazuzevu;
}
