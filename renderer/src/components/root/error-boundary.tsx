import { TriangleAlert } from "lucide-react";
import { Component, type ErrorInfo, type PropsWithChildren } from "react";
import { Action } from "~/components/action.tsx";
import { bridge } from "~/lib/bridge.ts";
import { recordRendererError } from "~/lib/error-log.ts";
import { reloadPage } from "~/lib/navigation/load-page.ts";
import { pathTo } from "~/lib/navigation/pages.ts";

interface Props extends PropsWithChildren {
  /** The route under which errors are recorded, if it isn't the current page's. */
  surface?: string;
  /** The current location. Navigating elsewhere clears the error. */
  place?: string;
}

interface State {
  error: Error | null;
  /** The location where the error occurred. */
  failedAt?: string;
}

/** Replaces a failed page with an error screen. The rest of the application keeps working. */
export class AppErrorBoundary extends Component<Props, State> {
  override state: State = { error: null };
  private forgotten: Error | null = null;

  static getDerivedStateFromError(thrown: unknown) {
    return { error: thrown instanceof Error ? thrown : new Error(String(thrown)), failedAt: undefined };
  }

  static getDerivedStateFromProps({ place }: Props, { error, failedAt }: State): State | null {
    const hasMovedOn = failedAt !== undefined && failedAt !== place;
    return { error: hasMovedOn ? null : error, failedAt: place };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    // The router caches a failed import of a page's file, so only a reload fetches it again.
    if (error === this.forgotten) return reloadPage();
    recordRendererError(error, { fatal: true, route: this.props.surface });
    void bridge()?.launcher.report("failed");
    bridge()?.log(
      "error",
      "[render]",
      error instanceof Error ? error.message : String(error),
      componentStack ?? "",
    );
  }

  override render() {
    const { error } = this.state;
    if (!error) return this.props.children;
    const retry = () => {
      this.forgotten = error;
      this.setState({ error: null });
    };
    return <PageStopped error={error} onRetry={retry} />;
  }
}

function PageStopped({ error, onRetry }: { error: Error; onRetry: () => void }) {
  const details = `${error.message}\n\n${error.stack ?? ""}`;
  return (
    <main className="grid min-h-screen place-items-center p-6">
      <div className="surface w-full max-w-[36rem] px-7 py-8">
        <div role="alert">
          <TriangleAlert size={28} className="mb-2.5 text-destructive" />
          <h1 className="lead">This page stopped working</h1>
          <p className="mt-1.5">
            Your work is saved — Vazuzevu stores everything on this computer as you go. Try the page again, or
            head back home.
          </p>
        </div>
        <div className="mt-5 flex flex-wrap gap-2.5">
          <Action onClick={onRetry}>Try again</Action>
          <Action kind="secondary" onClick={() => location.assign(pathTo("home"))}>
            Go home
          </Action>
          <Action kind="quiet" onClick={() => bridge()?.clipboardWriteText(details)}>
            Copy details
          </Action>
        </div>
        <details className="mt-5 border-t pt-4">
          <summary className="label">Technical details</summary>
          <pre className="notice mt-3 max-h-60 overflow-auto font-mono text-sm">{details}</pre>
        </details>
      </div>
    </main>
  );
}
