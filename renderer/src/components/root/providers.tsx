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

// Whoever calls our API directly carries the session too.
window.fetch = authFetch;

// What is read again with the focus: a window of the desktop comes and goes behind others without being hidden.
focusManager.setEventListener((onFocus) => {
  const listener = () => onFocus();
  window.addEventListener("focus", listener);
  return () => window.removeEventListener("focus", listener);
});

/** What every page stands in. It stays while the student moves from page to page. */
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
