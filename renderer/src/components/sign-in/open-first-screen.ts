import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { replacePage } from "~/lib/navigation/load-page.ts";
import type { PagePath } from "~/lib/navigation/pages.ts";

/** Leads a student who has just signed in to their first screen, or to the one that has to come before it. */
export async function openFirstScreen(first?: PagePath) {
  const path = first ?? (await routeAfterAuth()).path;
  // Loads the page anew, as nothing of whoever was here before may stay in its memory.
  replacePage(path);
}
