import { RowSkeleton, StatePanel } from "~/components/page-kit.tsx";
import { circleClosed } from "~/lib/circle/failures.ts";
import { pathTo } from "~/lib/pages.ts";

interface LoadProps {
  /** Why nothing came; without it, it is still on its way. */
  error?: unknown;
  retry: () => void;
}

/** Stands where a screen of Circle has nothing to show yet. */
export function Load({ error, retry }: LoadProps) {
  if (!error) return <RowSkeleton rows={4} />;
  if (circleClosed(error)) {
    return (
      <StatePanel
        kind="empty"
        title="Circle is not open here yet"
        description="Your studying is not affected."
        actionLabel="Back to Home"
        actionHref={pathTo("home")}
      />
    );
  }
  const panel = navigator.onLine
    ? ({
        kind: "error",
        title: "Circle didn't load",
        description: "Something went wrong on our side. Your studying is not affected.",
      } as const)
    : ({
        kind: "offline",
        title: "You're offline",
        description: "Circle needs a connection. Everything else still works.",
      } as const);
  return <StatePanel {...panel} actionLabel="Try again" onAction={retry} />;
}
