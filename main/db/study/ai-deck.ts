import { sql } from "drizzle-orm";
import { AI_DECK } from "#common/ai-deck.ts";
import { flashcards } from "../schema.ts";

/** What an install may replace: the student's own cards, and how well they know them, always stay. */
export const notAiDeck = sql`coalesce(${flashcards.deckId}, '') <> ${AI_DECK}`;
