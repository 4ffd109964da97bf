import { LibraryBig } from "lucide-react";
import type { ReactNode } from "react";
import { Action } from "~/components/action.tsx";
import { Desk } from "~/components/desk.tsx";
import { BackButton } from "~/components/icon-button.tsx";
import { EmptyState, Page } from "~/components/page-layout.tsx";
import { SubjectRail } from "~/components/subject-rail.tsx";
import { IfInstalled } from "~/components/subjects/if-installed.tsx";
import type { Shelf } from "~/lib/library/use-shelf.ts";
import { pathTo } from "~/lib/navigation/pages.ts";

interface LibraryHeaderProps {
  title: string;
  shelf: Shelf;
  status?: ReactNode;
}

interface LibraryDeskProps extends LibraryHeaderProps {
  list: ReactNode;
  children: ReactNode;
}

export const LibraryDesk = ({ title, shelf, status, list, children }: LibraryDeskProps) => (
  <Desk
    header={<LibraryHeader title={title} shelf={shelf} status={status} />}
    list={list}
    listName={`All ${title.toLowerCase()}`}
    onBackToList={shelf.openId === null ? undefined : shelf.close}
  >
    {children}
  </Desk>
);

const LibraryHeader = ({ title, shelf, status }: LibraryHeaderProps) => (
  <header className="desk-header">
    <BackButton href={pathTo("learn")} label="Learn" />
    <h1 className="title">{title}</h1>
    <SubjectRail subjects={shelf.subjects} subject={shelf.subject} onSelect={shelf.setSubject} />
    {status && <span className="note ml-auto whitespace-nowrap">{status}</span>}
  </header>
);

/** Shown if the subject has no notes or videos, which `children` explains. */
export const EmptyShelf = ({ title, shelf, children }: Omit<LibraryDeskProps, "list">) => (
  <main className="screen">
    <LibraryHeader title={title} shelf={shelf} />
    <div className="mx-auto mt-8 max-w-2xl">
      <IfInstalled subject={shelf.subject}>{children}</IfInstalled>
    </div>
  </main>
);

export const NoLibrary = ({ description }: { description?: string }) => (
  <Page width="reading">
    <EmptyState
      icon={LibraryBig}
      title="No subjects installed"
      description={description}
      action={<Action href={pathTo("subject-manager")}>Open Subject Manager</Action>}
    />
  </Page>
);
