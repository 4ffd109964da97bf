import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { replacePage } from "~/lib/navigation/load-page.ts";
import type { PagePath } from "~/lib/navigation/pages.ts";

/** Opens a student's first screen after signing in, or the screen that they must complete before it. */
export async function openFirstScreen(first?: PagePath) {
  const path = first ?? (await routeAfterAuth()).path;
  // Reloads the page, so that no data of the previous student stays in memory.
  replacePage(path);
}
