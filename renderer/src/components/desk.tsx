import "./desk.css";
import clsx from "clsx";
import { List, type LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { Action } from "./action.tsx";

interface DeskProps {
  /** A header above both columns, with the class "desk-header". */
  header?: ReactNode;
  list: ReactNode;
  /** The label of the button back to the list in a narrow window. Without it only the sheet is visible there. */
  listName?: string;
  /** Given while an item of the list is open. */
  onBackToList?: () => void;
  children: ReactNode;
}

/** A list beside a sheet with the open item. The window itself doesn't scroll, only the two columns. */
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

/** Shown on the sheet while no item is open: "Pick one to begin". */
export const EmptySheet = ({ icon: Icon, title, children }: EmptySheetProps) => (
  <div role="status" className="panel m-auto">
    <Icon size={28} />
    <h2 className="lead">{title}</h2>
    {children && <p>{children}</p>}
  </div>
);
