import clsx from "clsx";
import { whyFailed } from "~/lib/api/why-failed.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { useSignInReason } from "~/lib/use-sync-store.ts";
import { Action } from "./action.tsx";

interface LoadFailureProps {
  /** What wasn't loaded. Replaced if the reason is known. */
  children: string;
  onRetry: () => unknown;
  isRetrying?: boolean;
  className?: string;
}

/** Says that something wasn't loaded, in a part of a page. Its button tries again, or opens the sign-in page. */
export function LoadFailure({ children, onRetry, isRetrying, className }: LoadFailureProps) {
  const needsSignIn = useSignInReason() !== null;
  return (
    <div role="status" className={clsx("flex flex-wrap items-center gap-x-4 gap-y-2", className)}>
      <p>{whyFailed(children)}</p>
      {needsSignIn ? (
        <Action kind="secondary" compact href={pathTo("login")}>
          Sign in
        </Action>
      ) : (
        <Action kind="secondary" compact busy={isRetrying && "Loading…"} onClick={() => void onRetry()}>
          Try again
        </Action>
      )}
    </div>
  );
}
