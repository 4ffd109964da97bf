import { progressAfter, toBox } from "#common/leitner.ts";
import type { FlashcardProgressSnapshot } from "#common/records.ts";
import { type Random, shuffle } from "#common/shuffle.ts";

export interface StudyCard {
  /** Null for an own card that was stored without one. */
  id: string | null;
  q: string;
  a: string;
  box: number;
  source: "db" | "local";
  /** Both null for a card that was never graded, and for own cards. */
  lastReviewed: string | null;
  nextReview: string | null;
}

/** One run through a deck. */
export interface StudySession {
  cards: readonly StudyCard[];
  /** Behind the last card once all have been shown. */
  position: number;
  /** The answer shows. */
  isFlipped: boolean;
  /** By the cards' positions; a card that was skipped has none. */
  grades: ReadonlyMap<number, Grade>;
  lastGrade: LastGrade | null;
}

/** What an undo takes back: a card as it was before its grade. */
interface LastGrade {
  position: number;
  card: StudyCard;
}

export type Grade = "known" | "unknown";

export const startSession = (cards: readonly StudyCard[]): StudySession => ({
  cards,
  position: 0,
  isFlipped: false,
  grades: new Map(),
  lastGrade: null,
});

/** Nothing once the session is over. */
export const cardOf = ({ cards, position }: StudySession) => cards[position];

export const flipped = (session: StudySession): StudySession => ({
  ...session,
  isFlipped: !session.isFlipped,
});

/**
 * Known cards climb one box, the others begin again in the first. Only a card whose answer shows takes a grade,
 * so a key that is pressed twice grades once.
 */
export function graded(session: StudySession, grade: Grade, now: Date): StudySession {
  const { cards, position, grades, isFlipped } = session;
  const card = cards[position];
  if (!card || !isFlipped) return session;
  const box = grade === "known" ? toBox(card.box + 1) : 1;
  // With its new times, so that a second grade of the same card can be undone to the first.
  const after = { ...card, ...(card.source === "db" ? progressAfter(box, now) : { box }) };
  return {
    cards: cards.with(position, after),
    position: position + 1,
    isFlipped: false,
    grades: new Map(grades).set(position, grade),
    lastGrade: { position, card },
  };
}

/** Back to the card that was graded last, with its answer, as if it had not been graded. */
export function undone(session: StudySession): StudySession {
  if (!session.lastGrade) return session;
  const { position, card } = session.lastGrade;
  const grades = new Map(session.grades);
  grades.delete(position);
  return {
    cards: session.cards.with(position, card),
    position,
    isFlipped: true,
    grades,
    lastGrade: null,
  };
}

/** Moves on or back without a grade. */
export const moved = (session: StudySession, by: 1 | -1): StudySession => ({
  ...session,
  position: Math.max(0, session.position + by),
  isFlipped: false,
});

/** The last grade is forgotten: at its position stands another card. */
export const reshuffled = (session: StudySession, random: Random): StudySession => ({
  ...session,
  cards: shuffle(session.cards, random),
  lastGrade: null,
});

export const tallyOf = ({ grades }: StudySession) => {
  const known = [...grades.values()].filter((grade) => grade === "known").length;
  return { known, unknown: grades.size - known };
};

/** What the question bank has to know to put a card back. */
export const progressOf = ({ box, lastReviewed, nextReview }: StudyCard): FlashcardProgressSnapshot => ({
  box: lastReviewed || nextReview ? box : null,
  lastReviewed,
  nextReview,
});
