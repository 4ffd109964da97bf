import clsx from "clsx";
import { ChevronRight, Inbox, LogIn, type LucideIcon, TriangleAlert, WifiOff } from "lucide-react";
import { Children, type ReactNode, useId } from "react";
import { whyFailed } from "~/lib/api/why-failed.ts";
import { type PagePath, pathTo } from "~/lib/navigation/pages.ts";
import { useSignInReason } from "~/lib/use-sync-store.ts";
import { Action } from "./action.tsx";
import { BackButton } from "./icon-button.tsx";
import { Pressable } from "./pressable.tsx";
import { Skeleton } from "./skeleton.tsx";
import { TitleOverNote } from "./title-over-note.tsx";

interface ScreenHeaderProps {
  title?: ReactNode;
  subtitle?: ReactNode;
  /** The back button's target. */
  back?: PagePath;
  /** Called instead of navigating to `back`. */
  onBack?: () => void;
  actions?: ReactNode;
}

interface ScreenProps extends ScreenHeaderProps {
  width?: "reading" | "list" | "rail";
  /** A side column. It sets the screen's width to "rail". */
  rail?: ReactNode;
  /** Puts the side column first in a narrow window. */
  railLead?: boolean;
  /** Replaces the whole header. */
  hero?: ReactNode;
  className?: string;
  children?: ReactNode;
}

/** The layout of a whole screen. */
export function Screen(props: ScreenProps) {
  const { width = "list", rail, railLead, hero, className, children, ...header } = props;
  return (
    <main className={clsx("screen", `screen-${rail ? "rail" : width}`, className)}>
      {hero ?? <ScreenHeader {...header} />}
      {rail ? (
        <div className="screen-columns">
          <div className="min-w-0">{children}</div>
          <aside aria-label="More" className={clsx("side-column gap-4.5", railLead && "first")}>
            {rail}
          </aside>
        </div>
      ) : (
        children
      )}
    </main>
  );
}

function ScreenHeader({ title, subtitle, back, onBack, actions }: ScreenHeaderProps) {
  const leadsBack = back !== undefined || onBack !== undefined;
  if (!leadsBack && !title && !subtitle && !actions) return null;
  return (
    <header className="mb-5 flex flex-wrap items-center gap-3.5">
      {leadsBack && <BackButton href={back} onClick={onBack} />}
      <div className="min-w-0 flex-[1_1_12rem]">
        {title && <h1 className="title">{title}</h1>}
        {subtitle && <p className="note">{subtitle}</p>}
      </div>
      {actions && <div className="flex flex-none items-center gap-2 whitespace-nowrap">{actions}</div>}
    </header>
  );
}

interface SectionProps {
  title: ReactNode;
  /** A short note at the end of the heading's line. */
  meta?: ReactNode;
  description?: ReactNode;
  className?: string;
  children?: ReactNode;
}

export function Section({ title, meta, description, className, children }: SectionProps) {
  const heading = useId();
  return (
    <section aria-labelledby={heading} className={clsx("section", className)}>
      <div className="mb-2.5 flex items-baseline justify-between gap-4 px-1">
        <div>
          <h2 id={heading} className="lead">
            {title}
          </h2>
          {description && <p className="note">{description}</p>}
        </div>
        {meta && <span className="note">{meta}</span>}
      </div>
      {children}
    </section>
  );
}

interface GroupProps {
  label?: string;
  className?: string;
  children?: ReactNode;
}

/** A list of rows on one card. */
export const Group = ({ label, className, children }: GroupProps) => (
  <ul aria-label={label} className={clsx("surface rows", className)}>
    {Children.map(children, (row) => row && <li>{row}</li>)}
  </ul>
);

interface RowProps {
  title?: ReactNode;
  subtitle?: ReactNode;
  meta?: ReactNode;
  icon?: LucideIcon;
  /** The colour of the bar at the row's left edge. */
  accent?: string;
  /** Replaces the arrow at the end of the row. */
  trailing?: ReactNode;
  href?: PagePath;
  onClick?: () => void;
  /** The accessible name, if the row's text isn't enough. */
  label?: string;
  quiet?: boolean;
  current?: boolean;
}

/** A row of a `Group`: a link with an `href`, a button with an `onClick`, plain text otherwise. */
export function Row(props: RowProps) {
  const { title, subtitle, meta, icon: Icon, accent, trailing, href, onClick, label, quiet, current } = props;
  const isPressable = href !== undefined || onClick !== undefined;
  const look = clsx("row", current && "current");
  const content = (
    <>
      {accent && <i className="absolute inset-y-0 left-0 w-[3px]" style={{ background: accent }} />}
      {Icon && <Icon size={20} />}
      <span className="min-w-0 flex-1">
        {title && <span className={clsx("strong block", quiet && "text-muted-foreground")}>{title}</span>}
        {subtitle && <span className="note block">{subtitle}</span>}
        {meta && <span className="note block">{meta}</span>}
      </span>
      {trailing ?? (isPressable && <ChevronRight size={20} />)}
    </>
  );
  if (!isPressable) return <div className={look}>{content}</div>;
  return (
    <Pressable
      href={href}
      onClick={onClick}
      aria-label={label}
      aria-current={current && href !== undefined ? "page" : undefined}
      className={look}
    >
      {content}
    </Pressable>
  );
}

interface PageRowProps {
  icon: LucideIcon;
  title?: ReactNode;
  /** What the page contains. */
  what?: ReactNode;
  /** The student's progress in a word or two. */
  status?: ReactNode;
  href?: PagePath;
  onClick?: () => void;
  /** Leaves out the line above the row. */
  first?: boolean;
}

/** A link to another page, placed directly on the page instead of on a card. */
export const PageRow = ({ icon: Icon, title, what, status, href, onClick, first }: PageRowProps) => (
  <Pressable href={href} onClick={onClick} className={clsx("row page-row", !first && "border-t")}>
    <Icon size={22} />
    <TitleOverNote title={title} note={what} />
    {status && <span className="label flex-none">{status}</span>}
    <ChevronRight size={20} className="chevron" />
  </Pressable>
);

interface PillProps {
  tone?: "plain" | "blue" | "right" | "warm" | "wrong" | "lamp";
  children?: ReactNode;
}

export const Pill = ({ tone = "plain", children }: PillProps) => (
  <span className={clsx("pill", tone)}>{children}</span>
);

const STATE_ICONS = { empty: Inbox, offline: WifiOff, error: TriangleAlert, done: Inbox };

interface StatePanelProps {
  kind: keyof typeof STATE_ICONS;
  title: ReactNode;
  description?: ReactNode;
  /** Needs `onAction` or `actionHref`. */
  actionLabel?: string;
  onAction?: () => void;
  actionHref?: PagePath;
  /** A card inside the page instead of the screen's only content. */
  inline?: boolean;
  icon?: LucideIcon;
  className?: string;
  /** The server failed, as always if `kind` is "offline". If it has ended the session, the panel offers to sign in. */
  isFromServer?: boolean;
}

/** Shown instead of content that is empty, unavailable, failed or finished. */
export function StatePanel({ isFromServer, ...given }: StatePanelProps) {
  const needsSignIn = useSignInReason() !== null;
  const hasServerFailed = isFromServer ?? given.kind === "offline";
  const props: StatePanelProps = {
    ...given,
    ...(hasServerFailed && { description: whyFailed(given.description) }),
    ...(hasServerFailed && needsSignIn && SIGN_IN),
  };
  const { kind, title, description, actionLabel, onAction, actionHref, inline, className } = props;
  const Icon = props.icon ?? STATE_ICONS[kind];
  return (
    <div
      role={kind === "error" ? "alert" : "status"}
      className={clsx("panel", inline ? "surface" : "whole", className)}
    >
      <Icon size={28} className={clsx(kind === "error" && "text-destructive")} />
      <h2 className="lead">{title}</h2>
      {description && <p>{description}</p>}
      {actionLabel && (onAction || actionHref !== undefined) && (
        <Action
          kind={kind === "done" ? "primary" : "secondary"}
          href={actionHref}
          onClick={onAction}
          className="mt-2.5"
        >
          {actionLabel}
        </Action>
      )}
    </div>
  );
}

const SIGN_IN = {
  kind: "offline" as const,
  icon: LogIn,
  title: "Sign in to load this",
  actionLabel: "Sign in",
  actionHref: pathTo("login"),
  onAction: undefined,
};

/** A placeholder for a `Group` whose rows are loading. */
export const RowSkeleton = ({ rows = 3 }: { rows?: number }) => (
  <div role="status" aria-label="Loading" className="surface rows late">
    {Array.from({ length: rows }, (_, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the rows are identical and never move
      <div key={place} className="row">
        <Skeleton className="size-8 rounded-[10px]" />
        <span className="grid flex-1 gap-2.5">
          <Skeleton className="w-1/2" />
          <Skeleton className="w-3/4" />
        </span>
      </div>
    ))}
  </div>
);

/** A notice that the content below is a saved copy. */
export const StaleNote = ({ children }: { children: ReactNode }) => (
  <p className="note mb-3 px-1">{children}</p>
);
