import { ALargeSmall, ListTree, Search, Square, Volume2 } from "lucide-react";
import { Popover } from "radix-ui";
import type { ComponentProps } from "react";
import { Action } from "~/components/action.tsx";
import { Hint } from "~/components/tooltip.tsx";
import type { Find } from "~/lib/library/use-find-in-note.ts";
import type { useReadAloud } from "~/lib/library/use-read-aloud.ts";
import { DisplayPrefs, type DisplayPrefsProps } from "./display-prefs.tsx";

interface ReaderToolbarProps extends DisplayPrefsProps {
  hasContents: boolean;
  onContents: () => void;
  find: Find;
  voice: ReturnType<typeof useReadAloud>;
  /** How much of the note has been read, from 0 to 100. */
  percent: number;
}

export const ReaderToolbar = ({
  hasContents,
  onContents,
  find,
  prefs,
  onPrefs,
  voice,
  percent,
}: ReaderToolbarProps) => (
  <div role="toolbar" aria-label="Reading" className="reader-toolbar">
    <Tool hint="Contents" aria-pressed={hasContents} className="contents-tool" onClick={onContents}>
      <ListTree size={18} />
      Contents
    </Tool>
    <Tool hint="Find in this note (Ctrl+F)" aria-pressed={find.isOpen} onClick={find.toggle}>
      <Search size={18} />
      Find
    </Tool>
    <Popover.Root>
      <Popover.Trigger asChild>
        <Tool hint="Text size and width">
          <ALargeSmall size={20} />
          Display
        </Tool>
      </Popover.Trigger>
      <Popover.Portal>
        <Popover.Content
          aria-label="Display"
          sideOffset={6}
          collisionPadding={8}
          className="menu w-75 gap-5 p-4.5"
        >
          <DisplayPrefs prefs={prefs} onPrefs={onPrefs} />
        </Popover.Content>
      </Popover.Portal>
    </Popover.Root>
    <Tool
      hint={voice.isReading ? "Stop reading" : "Read this note aloud"}
      aria-pressed={voice.isReading}
      onClick={voice.toggle}
    >
      {voice.isReading ? <Square size={18} fill="currentColor" /> : <Volume2 size={18} />}
      {voice.isReading ? "Stop" : "Read aloud"}
    </Tool>
    <span className="label ml-auto">{percent}%</span>
    <i className="reading-bar" style={{ width: `${percent}%` }} />
  </div>
);

const Tool = ({ hint, ...props }: { hint: string } & ComponentProps<typeof Action>) => (
  <Hint text={hint}>
    <Action kind="quiet" compact {...props} />
  </Hint>
);
