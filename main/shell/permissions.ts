import type { Protocol } from "devtools-protocol";
import type { Session } from "./connection.ts";

const CLIPBOARD: Protocol.Browser.PermissionType[] = ["clipboardReadWrite", "clipboardSanitizedWrite"];
const LOOPBACK = ["127.0.0.1", "localhost", "[::1]"];

/**
 * Sets all permissions, so that the browser never asks the student: the application's pages get the clipboard, embedded
 * sites nothing. Fullscreen needs no permission.
 */
export async function settlePermissions(browser: Session, pageOrigin: string, apiOrigins: string[]) {
  const hasLocalApi = apiOrigins.some((origin) => LOOPBACK.includes(new URL(origin).hostname));
  const grant = (permissions: Protocol.Browser.PermissionType[]) =>
    browser.ask("Browser.grantPermissions", { origin: pageOrigin, permissions });

  await browser.ask("Browser.grantPermissions", { permissions: [] });
  await grant(CLIPBOARD);
  // Older browsers don't have this permission and don't need it.
  if (hasLocalApi) await grant([...CLIPBOARD, "loopbackNetwork"]).catch(() => {});
}
