import type { StreamPick } from "./select-cards.ts";

export interface Concept {
  id: string;
  label: string;
}

interface Interruption {
  subject: string;
  concept: Concept | null;
  picks: StreamPick[];
  /** Of the card that was in sight. */
  place: number;
}

/**
 * The stream that a student was led away from, as by a card to the tutor or a lesson. It rests in memory alone,
 * which is gone before another student signs in.
 */
let interrupted: Interruption | undefined;

export function interruptStream(stream: Interruption) {
  interrupted = stream;
}

/** The next visit begins anew. */
export function endStream() {
  interrupted = undefined;
}

/** What to go on with: any subject when none is wanted. */
export const interruptedStream = (wanted: string | null) =>
  wanted === null || wanted === interrupted?.subject ? interrupted : undefined;
