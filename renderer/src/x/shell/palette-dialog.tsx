import { memo, useEffect, useMemo, useState } from "react";
import {
  CommandDialog,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandResults,
} from "~/components/command-list.tsx";
import { getInstalledSubjectNames } from "~/lib/account/user-stats.ts";
import { bridge } from "~/lib/bridge.ts";
import { sessionFlags } from "~/lib/flags.ts";
import { useNavigate } from "~/lib/navigation/use-navigate.ts";
import { usePaletteIndex } from "~/lib/palette/use-palette-index.ts";
import { useQuestionHits } from "~/lib/palette/use-question-hits.ts";
import { buildPatSession } from "~/lib/practice/session-builders.ts";
import { useStartTest } from "~/lib/practice/setup/use-start-test.ts";
import { stored } from "~/lib/storage/stored.ts";
import { tell } from "~/lib/tell.ts";
import { useUiStore } from "~/lib/use-ui-store.ts";
import { groupsFound, type PaletteEntry, paletteGroups } from "./palette-entries.tsx";
import { pagesOffered } from "./palette-pages.ts";

const MAX_RECENT = 5;
/** Hundreds of topics may match. Drawing them all at once would hold up the next letter. */
const DRAWN_AT_ONCE = 20;

/** Searches the pages, subjects, topics, notes and questions on this computer. */
export default function PaletteDialog() {
  const isOpen = useUiStore((state) => state.commandPaletteOpen);
  const setOpen = useUiStore((state) => state.setCommandPaletteOpen);
  const navigate = useNavigate();
  const startTest = useStartTest();
  const [typed, setTyped] = useState("");

  // Clears the text on closing. The dialog may open again before its closing animation has ended.
  useEffect(() => {
    if (!isOpen) setTyped("");
  }, [isOpen]);

  function choose({ chosen }: PaletteEntry) {
    setOpen(false);
    if (chosen === "version") return void sayVersion();
    if (typeof chosen === "object") {
      return void startTest(buildPatSession(chosen.subject, [chosen.question]));
    }
    const others = stored.recentPages.read().filter((path) => path !== chosen);
    stored.recentPages.keep([chosen, ...others].slice(0, MAX_RECENT));
    navigate(chosen);
  }
  return (
    <CommandDialog
      open={isOpen}
      onOpenChange={setOpen}
      title="Search Vazuzevu"
      description="Search pages, topics, notes and questions, or run a command."
    >
      <Palette typed={typed} onType={setTyped} onChoose={choose} />
    </CommandDialog>
  );
}

interface PaletteProps {
  typed: string;
  onType: (text: string) => void;
  onChoose: (entry: PaletteEntry) => void;
}

/** Mounted only while the palette is open, so that it reads the current data each time. */
function Palette({ typed, onType, onChoose }: PaletteProps) {
  const [subjects] = useState(getInstalledSubjectNames);
  const index = usePaletteIndex(subjects);
  const groups = useMemo(
    () => paletteGroups(pagesOffered(sessionFlags()), subjects, index),
    [subjects, index],
  );
  const { hits, isSearching } = useQuestionHits(typed, subjects);
  const found = useMemo(
    () =>
      groupsFound(groups, typed, hits).map(({ heading, entries }) => ({
        heading,
        portions: portionsOf(entries),
      })),
    [groups, typed, hits],
  );
  const drawn = usePortionsDrawn(found);
  return (
    <>
      <CommandInput
        placeholder="Search pages, topics, notes, questions…"
        value={typed}
        onValueChange={onType}
      />
      <CommandResults
        empty={!isSearching && `Nothing matches “${typed}”. Try a topic name or a word from a question.`}
      >
        {found.map(({ heading, portions }) => (
          <CommandGroup key={heading} heading={heading}>
            {portions.slice(0, drawn).map((portion) => (
              <Portion key={portion[0]?.id} entries={portion} onChoose={onChoose} />
            ))}
          </CommandGroup>
        ))}
      </CommandResults>
    </>
  );
}

const Portion = memo(
  ({ entries, onChoose }: { entries: PaletteEntry[]; onChoose: (entry: PaletteEntry) => void }) =>
    entries.map((entry) => (
      <CommandItem
        key={entry.id}
        value={entry.id}
        icon={entry.icon}
        detail={entry.detail}
        onSelect={() => onChoose(entry)}
      >
        {entry.label}
      </CommandItem>
    )),
);

const portionsOf = (entries: readonly PaletteEntry[]) =>
  Array.from({ length: Math.ceil(entries.length / DRAWN_AT_ONCE) }, (_, portion) =>
    entries.slice(portion * DRAWN_AT_ONCE, (portion + 1) * DRAWN_AT_ONCE),
  );

/** Returns how many portions of each group to draw: one at first, then one more at a time. */
function usePortionsDrawn(found: { portions: unknown[] }[]) {
  const [last, setLast] = useState({ found, drawn: 1 });
  const drawn = last.found === found ? last.drawn : 1;
  const isMoreDue = found.some(({ portions }) => portions.length > drawn);
  useEffect(() => {
    if (!isMoreDue) return;
    const timer = setTimeout(() => setLast({ found, drawn: drawn + 1 }));
    return () => clearTimeout(timer);
  }, [found, drawn, isMoreDue]);
  return drawn;
}

async function sayVersion() {
  const version = await bridge()
    ?.getAppVersion()
    .catch(() => undefined);
  tell.plain(`You are on version ${version ?? "?"}. Updates are checked automatically every few hours.`);
}
