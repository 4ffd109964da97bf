/** Suggested first questions, each with the name of its picture. */
export const SUGGESTIONS = [
  { icon: "leaf", text: "Explain photosynthesis" },
  { icon: "drafting-compass", text: "What is BODMAS?" },
  { icon: "dices", text: "Explain probability" },
  { icon: "earth", text: "Causes of World War I" },
  { icon: "droplet", text: "How does osmosis work?" },
  { icon: "apple", text: "Newton's laws of motion" },
] as const;
