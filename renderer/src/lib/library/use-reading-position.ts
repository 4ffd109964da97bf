import { useLayoutEffect, useRef, useState } from "react";
import type { NoteHeading } from "./prepared-note.ts";
import { getReadingProgress, saveReadingProgress } from "./reading-progress.ts";

const SAVE_DELAY_MS = 600;
const END_PERCENT = 98;
/** A student who reaches the end sooner was looking for something and hasn't read the note. */
const SHORTEST_READ_MS = 15_000;
/** Distance in pixels from the top of the pane at which a heading becomes the current one. */
const READING_LINE = 96;

/** Tracks the reading progress in a scrolling pane and stores it. An unfinished note opens at the last position. */
export function useReadingPosition(noteId: string, headings: NoteHeading[], onEndReached: () => void) {
  const pane = useRef<HTMLDivElement>(null);
  const saving = useRef(0);
  const isEndReported = useRef(false);
  const [openedAt] = useState(Date.now);
  const [percent, setPercent] = useState(() => getReadingProgress(noteId)?.percent ?? 0);
  const [heading, setHeading] = useState<string>();

  useLayoutEffect(() => {
    const text = pane.current;
    if (!text) return;
    const stored = getReadingProgress(noteId);
    if (stored && !stored.completed) text.scrollTop = stored.offset;
    return () => {
      clearTimeout(saving.current);
      saveReadingProgress(noteId, percentOf(text), text.scrollTop);
    };
  }, [noteId]);

  const onScroll = () => {
    const text = pane.current;
    if (!text) return;
    const reached = percentOf(text);
    setPercent(reached);
    setHeading(currentHeading(text, headings));
    const isRead = canScroll(text) && reached >= END_PERCENT && Date.now() - openedAt >= SHORTEST_READ_MS;
    // Reported only once, as it would fail again at every scroll event if it can't be stored.
    if (isRead && !isEndReported.current) {
      isEndReported.current = true;
      onEndReached();
    }
    clearTimeout(saving.current);
    saving.current = window.setTimeout(
      () => saveReadingProgress(noteId, reached, text.scrollTop),
      SAVE_DELAY_MS,
    );
  };

  return { pane, onScroll, percent: Math.round(percent), heading };
}

const canScroll = (text: HTMLElement) => text.scrollHeight > text.clientHeight;

const percentOf = (text: HTMLElement) =>
  canScroll(text)
    ? Math.min(100, Math.max(0, (100 * text.scrollTop) / (text.scrollHeight - text.clientHeight)))
    : 100;

function currentHeading(text: HTMLElement, headings: NoteHeading[]) {
  const top = text.getBoundingClientRect().top;
  return headings.findLast(({ id }) => {
    const element = text.querySelector(`[id="${id}"]`);
    return element && element.getBoundingClientRect().top - top <= READING_LINE;
  })?.id;
}
