import type { Figure } from "./figures.ts";

/**
 * One block of a lesson, a reading or a card. Texts called `md` and most others are marked up with
 * **bold**, *italic* and \( formulas \); titles, captions and `alt` are plain.
 */
export type ContentBlock =
  | { b: "text"; md: string }
  | { b: "math"; tex: string; alt?: string }
  | { b: "list"; items: string[]; ordered?: boolean }
  | { b: "table"; header: string[]; rows: string[][]; caption?: string }
  | { b: "callout"; tone: CalloutTone; title?: string; md: string }
  | { b: "figure"; figure: Figure; alt: string; caption?: string }
  | { b: "worked"; problem: string; steps: { do: string; why: string }[]; answer: string }
  | { b: "reveal"; prompt: string; blocks: ContentBlock[] }
  /** Shows the document's question with this id. */
  | { b: "question"; q: string }
  | {
      b: "definition";
      term: string;
      md: string;
      example?: string;
      notConfused?: { term: string; md: string };
    }
  | { b: "rule"; title: string; tex?: string; alt?: string; md: string; when: string; whenNot?: string }
  | { b: "note"; md: string }
  | { b: "summary"; items: string[] };

export type CalloutTone = "key" | "tip" | "warning" | "exam";

/** One kind of block: `BlockOf<"worked">`. */
export type BlockOf<Kind extends ContentBlock["b"]> = Extract<ContentBlock, { b: Kind }>;
