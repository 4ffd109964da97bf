import type { ReactNode } from "react";
import type { RailKey } from "~/lib/pages.ts";
import { Sidebar } from "./sidebar.tsx";

interface AppShellProps {
  /** The entry of the rail that this page belongs to; Home when it has none. */
  activePage?: RailKey;
  children?: ReactNode;
}

/** What every signed-in screen stands in. */
export const AppShell = ({ activePage, children }: AppShellProps) => (
  <>
    <a href="#main-content" className="action primary skip-link">
      Skip to content
    </a>
    <Sidebar activePage={activePage} />
    <div id="main-content" tabIndex={-1} className="beside-rail">
      {children}
    </div>
  </>
);
