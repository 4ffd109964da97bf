import { Component, type PropsWithChildren, type ReactNode } from "react";
import { recordRendererError } from "~/lib/error-log.ts";

interface ErrorBoundaryProps extends PropsWithChildren {
  /** Rendered if the children throw an error. */
  fallback: ReactNode;
}

/** An error boundary for a part of a page, such as a figure with invalid data. The rest of the page keeps working. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(error: unknown) {
    recordRendererError(error);
  }

  override render() {
    return this.state.hasFailed ? this.props.fallback : this.props.children;
  }
}
