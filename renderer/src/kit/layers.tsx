import { Bookmark, Ellipsis, FileText, Flag, Map as MapIcon, Trash2 } from "lucide-react";
import { useState } from "react";
import { Action } from "~/components/action.tsx";
import {
  CommandDialog,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
  CommandResults,
} from "~/components/command-list.tsx";
import { Dialog } from "~/components/dialog.tsx";
import { IconButton } from "~/components/icon-button.tsx";
import { Kbd } from "~/components/key-cap.tsx";
import { Menu } from "~/components/menu.tsx";
import { Group, Row, Section } from "~/components/page-kit.tsx";
import { Select } from "~/components/select.tsx";
import { Sheet } from "~/components/sheet.tsx";
import { Hint } from "~/components/tooltip.tsx";
import { tell } from "~/lib/tell.ts";

export const Search = () => (
  <Section title="Search Vazuzevu">
    <div className="rounded-surface bg-popover px-2 pt-1.5 pb-2 shadow-float">
      <CommandList label="Search">
        <Found />
      </CommandList>
    </div>
  </Section>
);

const Found = () => (
  <>
    <CommandInput placeholder="Search pages, topics, notes, questions…" />
    <CommandResults empty="Nothing matches.">
      <CommandGroup heading="Topics">
        <CommandItem icon={MapIcon} detail="Chemistry">
          Electrolysis
        </CommandItem>
        <CommandItem icon={MapIcon} detail="Physics">
          Electric fields
        </CommandItem>
      </CommandGroup>
      <CommandGroup heading="Go to">
        <CommandItem
          icon={FileText}
          detail={
            <>
              <Kbd>G</Kbd>
              <Kbd>T</Kbd>
            </>
          }
        >
          Tests
        </CommandItem>
      </CommandGroup>
    </CommandResults>
  </>
);

export const Messages = () => (
  <Section title="Short messages">
    <div className="flex flex-wrap gap-2.5">
      <Action compact kind="secondary" onClick={() => tell.success("Result copied")}>
        Good news
      </Action>
      <Action compact kind="secondary" onClick={() => tell.error("Could not copy the result")}>
        Bad news
      </Action>
      <Hint text="Save and exit">
        <Action compact kind="secondary">
          Tooltip
        </Action>
      </Hint>
      <Menu
        trigger={<IconButton edge icon={Ellipsis} label="More" />}
        items={[
          { label: "Save post", icon: Bookmark },
          { label: "Report", icon: Flag },
          { label: "Delete", icon: Trash2, destructive: true },
        ]}
      />
    </div>
  </Section>
);

type Layer = "dialog" | "sheet" | "left sheet" | "palette";

export function Layers() {
  const [open, setOpen] = useState<Layer>();
  const [shown, setShown] = useState("all");
  const isOpen = (layer: Layer) => ({
    open: open === layer,
    onOpenChange: (opens: boolean) => setOpen(opens ? layer : undefined),
  });
  const close = () => setOpen(undefined);
  return (
    <Section title="Above the page">
      <Group>
        <Row title="Dialog" onClick={() => setOpen("dialog")} />
        <Row title="Sheet" onClick={() => setOpen("sheet")} />
        <Row title="Sheet from the left" onClick={() => setOpen("left sheet")} />
        <Row title="Palette" onClick={() => setOpen("palette")} />
      </Group>
      <Dialog
        {...isOpen("dialog")}
        title="Submit this test?"
        description="83 of 180 questions are unanswered. Blank answers score zero."
        footer={
          <>
            <Action kind="quiet" onClick={close}>
              Keep going
            </Action>
            <Action autoFocus onClick={close}>
              Submit test
            </Action>
          </>
        }
      />
      <Sheet
        {...isOpen("sheet")}
        title="Notifications"
        description="2 new"
        showDescription
        footer={<Action className="w-full">Mark all as read</Action>}
      >
        <Select
          aria-label="Show"
          items={[
            { id: "all", label: "All" },
            { id: "unread", label: "Unread" },
          ]}
          value={shown}
          onChange={setShown}
          className="mb-3"
        />
        <Group>
          <Row title="WAEC 2026 papers are in" subtitle="Nine subjects, every answer explained." />
        </Group>
      </Sheet>
      <Sheet {...isOpen("left sheet")} title="Your profile" side="left" />
      <CommandDialog {...isOpen("palette")} title="Search Vazuzevu" description="Search pages and topics.">
        <Found />
      </CommandDialog>
    </Section>
  );
}
