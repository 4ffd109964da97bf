import type { Session } from "./connection.ts";

const LOOPBACK = ["127.0.0.1", "localhost", "[::1]"];

/**
 * Decides for the student what pages may do, so that the browser never asks: videos of other sites get
 * nothing, the application's own pages the clipboard. Filling the whole screen needs no permission.
 */
export async function settlePermissions(browser: Session, pageOrigin: string, apiOrigins: string[]) {
  const hasLocalApi = apiOrigins.some((origin) => LOOPBACK.includes(new URL(origin).hostname));
  await browser.ask("Browser.grantPermissions", { permissions: [] });
  await browser.ask("Browser.grantPermissions", {
    origin: pageOrigin,
    permissions: [
      "clipboardReadWrite",
      "clipboardSanitizedWrite",
      ...(hasLocalApi ? (["loopbackNetwork"] as const) : []),
    ],
  });
}
