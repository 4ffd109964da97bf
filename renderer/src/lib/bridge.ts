import type { SecureBridge, VazuzevuBridge } from "../../../main/contract.ts";

declare global {
  interface Window {
    readonly vazuzevu?: VazuzevuBridge;
    readonly vazuzevuSecure?: SecureBridge;
  }
}

/** The road to the main process; absent in a page that was opened outside the application. */
export const bridge = () => window.vazuzevu;

/** For calls that make no sense without the main process: fails with a sentence instead of a crash. */
export function requireBridge(): VazuzevuBridge {
  if (!window.vazuzevu) throw new Error("This needs the Vazuzevu desktop app.");
  return window.vazuzevu;
}
