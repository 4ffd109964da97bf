import "./desk.css";
import clsx from "clsx";
import { List, type LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { Action } from "./action.tsx";

interface DeskProps {
  /** A line over both, of the class "desk-header". */
  header?: ReactNode;
  list: ReactNode;
  /** What the button back to the list says, in a window too narrow for both. Without it only the sheet is there. */
  listName?: string;
  /** Given while something from the list lies on the sheet. */
  onBackToList?: () => void;
  children: ReactNode;
}

/** A plain list on the page, beside one sheet as high as the window. Only these two scroll. */
export const Desk = ({ header, list, listName, onBackToList, children }: DeskProps) => (
  <main className={clsx("screen desk", onBackToList && "is-open", !listName && "sheet-first")}>
    {header}
    <div className="desk-list">{list}</div>
    <div className="desk-sheet">
      {listName && (
        <Action kind="quiet" compact className="desk-back" onClick={onBackToList}>
          <List size={18} />
          {listName}
        </Action>
      )}
      <div className="surface">{children}</div>
    </div>
  </main>
);

interface EmptySheetProps {
  icon: LucideIcon;
  title: string;
  children?: ReactNode;
}

/** Lies on the sheet while nothing from the list does: "Pick one to begin". */
export const EmptySheet = ({ icon: Icon, title, children }: EmptySheetProps) => (
  <div role="status" className="panel m-auto">
    <Icon size={28} />
    <h2 className="lead">{title}</h2>
    {children && <p>{children}</p>}
  </div>
);
