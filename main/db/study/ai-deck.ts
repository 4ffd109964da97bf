import { sql } from "drizzle-orm";
import { flashcards } from "../schema.ts";

/** The deck of the cards that a student had made. */
export const AI_DECK = "ai-generated";

/** What an install may replace: the student's own cards, and how well they know them, always stay. */
export const notAiDeck = sql`coalesce(${flashcards.deckId}, '') <> ${AI_DECK}`;
