/** The deck of the cards that were made for the student. No server lists them, and no install touches them. */
export const AI_DECK = "ai-generated";
