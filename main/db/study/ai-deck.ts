import { sql } from "drizzle-orm";
import { AI_DECK } from "#common/ai-deck.ts";
import { flashcards } from "../schema.ts";

/** Condition for cards that an install may replace: all but the student's own. */
export const notAiDeck = sql`coalesce(${flashcards.deckId}, '') <> ${AI_DECK}`;
