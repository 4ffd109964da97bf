import type { LessonDoc, StreamCardDoc } from "#common/learn/documents.ts";
import { inRevisionOrder } from "./revision.ts";

export interface CardDeck {
  /** The lesson's id, or "saved". */
  id: string;
  title: string;
  /** The subject's slug; empty for the saved cards, which come from any. */
  subject: string;
  cards: DeckCard[];
}

interface DeckCard {
  id: string;
  front: string;
  back: string;
  /** What it belongs to; a card saved from the stream belongs to none. */
  lesson?: { id: string; skill: string };
}

export const SAVED_DECK = "saved";

/** The cards that the student saved, then a deck for each lesson that has cards. */
export function cardDecks(lessons: LessonDoc[], streamCards: StreamCardDoc[], saved: ReadonlySet<string>) {
  const kept = streamCards.filter(({ id }) => saved.has(id));
  const savedDeck: CardDeck = {
    id: SAVED_DECK,
    title: "Saved from Stream",
    subject: "",
    cards: kept.map(({ id, save }) => ({ id, front: save.front, back: save.back })),
  };
  return [savedDeck, ...inRevisionOrder(lessons).map(deckOf)].filter(({ cards }) => cards.length > 0);
}

const deckOf = ({ id, title, subject, cards }: LessonDoc): CardDeck => ({
  id,
  title,
  subject,
  cards: cards.map(({ skill, ...card }) => ({ ...card, lesson: { id, skill } })),
});
