import type { LessonDoc, StreamCardDoc } from "#common/learn/documents.ts";
import { inRevisionOrder } from "./revision.ts";

export interface CardDeck {
  /** Id of the lesson, or "saved". */
  id: string;
  title: string;
  /** Slug of the subject; empty for the saved deck, which mixes subjects. */
  subject: string;
  cards: DeckCard[];
}

interface DeckCard {
  id: string;
  front: string;
  back: string;
  /** Undefined for a card saved from the stream. */
  lesson?: { id: string; skill: string };
}

export const SAVED_DECK = "saved";

/** Returns the deck of saved cards, then a deck for each lesson that has cards. */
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
