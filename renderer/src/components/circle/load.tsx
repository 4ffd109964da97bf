import { RowSkeleton, StatePanel } from "~/components/page-kit.tsx";
import { circleApi } from "~/lib/circle/circle-api.ts";
import { circleClosed, isResponseLost } from "~/lib/circle/failures.ts";
import { circleHref } from "~/lib/circle/links.ts";
import { useCircle } from "~/lib/circle/use-circle.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useOnline } from "~/lib/use-sync-store.ts";

interface LoadProps {
  /** The request's error. Without one the content is still loading. */
  error?: unknown;
  retry: () => void;
  /** The title if Circle is open but the post, person or invitation doesn't exist. */
  missing?: string;
  /** Shows an error as a card below other content. */
  inline?: boolean;
}

/** The loading, error or "not found" state of a Circle screen. */
export function Load({ error, retry, missing, inline }: LoadProps) {
  const isOnline = useOnline();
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
  const panel = isOnline
    ? ({
        kind: "error",
        title: "Circle didn't load",
        description: isResponseLost(error)
          ? error.message
          : "Something went wrong on our side. Your studying is not affected.",
      } as const)
    : ({
        kind: "offline",
        title: "You're offline",
        description: "Circle needs a connection. Everything else still works.",
      } as const);
  return <StatePanel {...panel} inline={inline} isFromServer actionLabel="Try again" onAction={retry} />;
}

/**
 * The server returns the same status for a missing item and for a student without access to Circle. This component
 * finds out which one it is.
 */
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
