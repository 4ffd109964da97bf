import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { leaveAccount } from "~/lib/account/sign-out.ts";
import { replacePage } from "~/lib/navigation/load-page.ts";
import type { PagePath } from "~/lib/navigation/pages.ts";

/**
 * Opens a student's first screen after signing in, or the screen that they must complete before it. Signs the student
 * out again if they give up meanwhile.
 */
export async function openFirstScreen(givenUp: AbortSignal, first?: PagePath) {
  givenUp.addEventListener("abort", leaveAccount);
  const path = first ?? (await routeAfterAuth(givenUp)).path;
  // Reloads the page, so that no data of the previous student stays in memory.
  if (!givenUp.aborted) replacePage(path);
}
