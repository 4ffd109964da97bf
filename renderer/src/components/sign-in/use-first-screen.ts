import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import type { PagePath } from "~/lib/pages.ts";
import { haveRecordsChanged } from "~/lib/second-copy.ts";
import { useNavigate } from "~/lib/use-navigate.ts";

/** Leads a student who has just signed in to their first screen, or to the one that has to come before it. */
export function useFirstScreen() {
  const navigate = useNavigate();
  return async (first?: PagePath) => {
    const path = first ?? (await routeAfterAuth()).path;
    // Nothing of whoever was here before may stay in the page's memory.
    if (haveRecordsChanged()) location.replace(path);
    else navigate(path, { replace: true });
  };
}
