/** To begin a conversation with. */
export const SUGGESTIONS = [
  { emoji: "🌿", text: "Explain photosynthesis" },
  { emoji: "📐", text: "What is BODMAS?" },
  { emoji: "🎲", text: "Explain probability" },
  { emoji: "🌍", text: "Causes of World War I" },
  { emoji: "💧", text: "How does osmosis work?" },
  { emoji: "🍎", text: "Newton's laws of motion" },
] as const;
