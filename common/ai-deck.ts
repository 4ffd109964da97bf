/** The deck of the student's own and generated cards, which exist only on this computer. No install touches them. */
export const AI_DECK = "ai-generated";
