import { RowSkeleton, StatePanel } from "~/components/page-kit.tsx";
import { circleApi } from "~/lib/circle/circle-api.ts";
import { circleClosed } from "~/lib/circle/failures.ts";
import { circleHref } from "~/lib/circle/links.ts";
import { useCircle } from "~/lib/circle/use-circle.ts";
import { pathTo } from "~/lib/navigation/pages.ts";

interface LoadProps {
  /** Why nothing came; without it, it is still on its way. */
  error?: unknown;
  retry: () => void;
  /** What to say when Circle is open, but has no such post, person or invitation. */
  missing?: string;
}

/** Stands where a screen of Circle has nothing to show yet. */
export function Load({ error, retry, missing }: LoadProps) {
  if (!error) return <RowSkeleton rows={4} />;
  if (circleClosed(error)) {
    return missing ? (
      <Missing title={missing} retry={retry} />
    ) : (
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

/** The server says the same of a thing that isn't there as of a Circle that is closed to the student. */
function Missing({ title, retry }: { title: string; retry: () => void }) {
  const { data: me, error } = useCircle(["me"], circleApi.fetchMe);
  if (error || !me) return <Load error={error} retry={retry} />;
  return (
    <StatePanel
      kind="empty"
      title={title}
      description="The link may be out of date, or not complete."
      actionLabel="Go to Circle"
      actionHref={circleHref.home}
    />
  );
}
