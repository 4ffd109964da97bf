import clsx from "clsx";
import type { LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import type { PagePath } from "~/lib/navigation/pages.ts";
import { BackButton } from "./icon-button.tsx";
import { StatePanel } from "./page-kit.tsx";
import { Spinner } from "./spinner.tsx";

interface PageProps {
  width?: "reading" | "workspace" | "wide";
  className?: string;
  children?: ReactNode;
}

const WIDTHS = { reading: "max-w-3xl", workspace: "max-w-6xl", wide: "max-w-[1600px]" };

/** The body of a page, in one of several widths. */
export const Page = ({ width = "workspace", className, children }: PageProps) => (
  <main className={clsx("screen", WIDTHS[width], className)}>{children}</main>
);

interface PageHeaderProps {
  title: ReactNode;
  description?: ReactNode;
  /** The back link's target. */
  back?: PagePath;
  backLabel?: string;
  actions?: ReactNode;
  className?: string;
}

export const PageHeader = (props: PageHeaderProps) => (
  <header className={clsx("mb-5 flex flex-wrap items-center gap-3.5", props.className)}>
    {props.back !== undefined && <BackButton href={props.back} label={props.backLabel} />}
    <div className="min-w-0 flex-[1_1_12rem]">
      <h1 className="title">{props.title}</h1>
      {props.description && <p className="note max-w-[95ch]">{props.description}</p>}
    </div>
    {props.actions && <div className="flex flex-wrap items-center gap-2">{props.actions}</div>}
  </header>
);

interface EmptyStateProps {
  icon?: LucideIcon;
  title: ReactNode;
  description?: ReactNode;
  action?: ReactNode;
  className?: string;
}

/** Shown instead of missing content, with a way to add it. */
export const EmptyState = ({ icon: Icon, title, description, action, className }: EmptyStateProps) => (
  <div className={clsx("surface panel border-dashed border-input", className)}>
    {Icon && (
      <span className="mb-1 grid size-13 place-items-center rounded-full bg-muted text-muted-foreground">
        <Icon size={24} />
      </span>
    )}
    <h2 className="lead">{title}</h2>
    {description && <p>{description}</p>}
    {action && <div className="mt-2.5 flex flex-wrap justify-center gap-2">{action}</div>}
  </div>
);

interface ErrorStateProps {
  title?: ReactNode;
  description?: ReactNode;
  onRetry?: () => void;
  /** The reason is a missing connection, not an error. */
  offline?: boolean;
  className?: string;
}

export function ErrorState({
  title = "This could not be loaded",
  description,
  onRetry,
  offline,
  className,
}: ErrorStateProps) {
  const state = offline
    ? ({
        kind: "offline",
        title: "You're offline",
        description: "This needs an internet connection. Everything you have downloaded still works.",
      } as const)
    : ({
        kind: "error",
        title,
        description: "Your saved work is safe. Try again, and if it keeps happening, restart the app.",
      } as const);
  return (
    <StatePanel
      inline
      {...state}
      {...(description && { description })}
      actionLabel="Try again"
      onAction={onRetry}
      className={clsx(!offline && "failed", className)}
    />
  );
}

export const LoadingState = ({ label = "Loading…", className }: { label?: string; className?: string }) => (
  <div role="status" className={clsx("note flex items-center justify-center gap-3 py-10", className)}>
    <Spinner size={20} />
    {label}
  </div>
);
