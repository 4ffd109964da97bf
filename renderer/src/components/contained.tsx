import { Component, type PropsWithChildren, type ReactNode } from "react";
import { recordRendererError } from "~/lib/error-log.ts";

interface ContainedProps extends PropsWithChildren {
  /** Stands in the place of what could not be drawn. */
  instead: ReactNode;
}

/** Keeps a part of a page that fails, such as a figure with a mistake in it, from taking the page along. */
export class Contained extends Component<ContainedProps, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch(error: unknown) {
    recordRendererError(error);
  }

  override render() {
    return this.state.hasFailed ? this.props.instead : this.props.children;
  }
}
