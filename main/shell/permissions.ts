import type { Protocol } from "devtools-protocol";
import type { Session } from "./connection.ts";

const CLIPBOARD: Protocol.Browser.PermissionType[] = ["clipboardReadWrite", "clipboardSanitizedWrite"];
const LOOPBACK = ["127.0.0.1", "localhost", "[::1]"];

/**
 * Decides for the student what pages may do, so that the browser never asks: videos of other sites get
 * nothing, the application's own pages the clipboard. Filling the whole screen needs no permission.
 */
export async function settlePermissions(browser: Session, pageOrigin: string, apiOrigins: string[]) {
  const hasLocalApi = apiOrigins.some((origin) => LOOPBACK.includes(new URL(origin).hostname));
  const grant = (permissions: Protocol.Browser.PermissionType[]) =>
    browser.ask("Browser.grantPermissions", { origin: pageOrigin, permissions });

  await browser.ask("Browser.grantPermissions", { permissions: [] });
  await grant(CLIPBOARD);
  // Older browsers neither know this one nor ask for it.
  if (hasLocalApi) await grant([...CLIPBOARD, "loopbackNetwork"]).catch(() => {});
}
