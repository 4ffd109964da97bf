import type { ReactNode } from "react";
import type { RailKey } from "~/lib/navigation/pages.ts";
import { CommandPaletteDialog } from "./command-palette.tsx";
import { KeyboardShortcuts } from "./keyboard-shortcuts.tsx";
import { PhonePrompt } from "./phone-prompt.tsx";
import { Sidebar } from "./sidebar.tsx";
import { UpdateNotices } from "./update-notices.tsx";

interface AppShellProps {
  /** The highlighted entry of the rail; Home if undefined. */
  activePage?: RailKey;
  /** Hides the rail. The page stays mounted when this changes. */
  bare?: boolean;
  children?: ReactNode;
}

/** The layout of every signed-in screen. */
export const AppShell = ({ activePage, bare, children }: AppShellProps) => (
  <>
    {!bare && (
      <>
        <a href="#main-content" className="action primary skip-link">
          Skip to content
        </a>
        <Sidebar activePage={activePage} />
      </>
    )}
    <div id="main-content" tabIndex={-1} className={bare ? "outline-none" : "beside-rail"}>
      {children}
    </div>
    {!bare && (
      <>
        <CommandPaletteDialog />
        <UpdateNotices />
        <KeyboardShortcuts />
        <PhonePrompt />
      </>
    )}
  </>
);
