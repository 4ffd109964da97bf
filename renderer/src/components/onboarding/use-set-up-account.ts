import { useEffect } from "react";
import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { replacePage } from "~/lib/navigation/load-page.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { isSetupComplete, isSignedIn } from "~/lib/session/session.ts";

/**
 * Opens Home if the account turns out to be set up: after a sign-in on a bad connection, its profile is missing here. Asks
 * now and when the connection returns.
 */
export function useSetUpAccount() {
  useEffect(() => {
    if (!isSignedIn() || isSetupComplete()) return;
    const page = new AbortController();
    const ask = async () => {
      const { path } = await routeAfterAuth(page.signal);
      if (!page.signal.aborted && path === pathTo("home")) replacePage(path);
    };
    void ask();
    window.addEventListener("online", ask, page);
    return () => page.abort();
  }, []);
}
