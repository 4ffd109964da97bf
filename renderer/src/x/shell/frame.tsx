import { useEffect } from "react";
import { Outlet, useLocation } from "react-router";
import { pageAt } from "~/lib/navigation/pages.ts";
import { isSetupComplete, isSignedIn } from "~/lib/session/session.ts";
import { useUiStore } from "~/lib/use-ui-store.ts";
import { AppShell } from "./app-shell.tsx";

/** The layout route. The rail stays mounted between pages; the table of pages decides which entry is highlighted. */
export function Frame() {
  const { pathname, search } = useLocation();
  const isWindowTaken = useUiStore((state) => state.isWindowTaken);
  const { rail } = pageAt(pathname) ?? {};
  // Visitors without access can read the help page, but not the pages in the rail.
  const isBare = isWindowTaken || !isSignedIn() || !isSetupComplete();

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the page changes
  useEffect(() => {
    // The pressed entry stays mounted and would keep the focus.
    const focused = document.activeElement as HTMLElement | null;
    if (focused?.closest(".rail")) focused.blur();
  }, [pathname, search]);

  return (
    <AppShell
      activePage={typeof rail === "function" ? rail(new URLSearchParams(search)) : rail}
      bare={isBare}
    >
      <Outlet />
    </AppShell>
  );
}
