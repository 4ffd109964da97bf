import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { haveRecordsChanged } from "~/lib/second-copy.ts";
import { useNavigate } from "~/lib/use-navigate.ts";

/** Leads a student who has just signed in to their first screen. */
export function useFirstScreen() {
  const navigate = useNavigate();
  return async () => {
    const { path } = await routeAfterAuth();
    // Nothing of whoever was here before may stay in the page's memory.
    if (haveRecordsChanged()) location.replace(path);
    else navigate(path, { replace: true });
  };
}
