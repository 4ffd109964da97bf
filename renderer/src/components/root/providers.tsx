import { focusManager, QueryClientProvider } from "@tanstack/react-query";
import { type PropsWithChildren, useEffect, useState } from "react";
import { useLocation } from "react-router";
import { UnfinishedTestDialog } from "~/components/practice/unfinished-test-dialog.tsx";
import { Toaster } from "~/components/toaster.tsx";
import { TooltipProvider } from "~/components/tooltip.tsx";
import { authFetch } from "~/lib/api/auth-fetch.ts";
import { createQueryClient } from "~/lib/root/query-client.ts";
import { startUp } from "~/lib/root/start-up.ts";
import { AppErrorBoundary } from "./error-boundary.tsx";
import { RouteGate } from "./route-gate.tsx";

// Adds the session token to direct `fetch` calls to our API.
window.fetch = authFetch;

// Refetches when the window gets the focus. The default event, a change of visibility, doesn't fire if another window
// merely covers this one.
focusManager.setEventListener((onFocus) => {
  const listener = () => onFocus();
  window.addEventListener("focus", listener);
  return () => window.removeEventListener("focus", listener);
});

/** The context providers around every page. They stay mounted between pages. */
export function Providers({ children }: PropsWithChildren) {
  const { key } = useLocation();
  const [queryClient] = useState(createQueryClient);
  useEffect(startUp, []);

  return (
    <QueryClientProvider client={queryClient}>
      <TooltipProvider delayDuration={200}>
        <AppErrorBoundary place={key}>
          <RouteGate>{children}</RouteGate>
        </AppErrorBoundary>
        <UnfinishedTestDialog />
        <Toaster />
      </TooltipProvider>
    </QueryClientProvider>
  );
}
