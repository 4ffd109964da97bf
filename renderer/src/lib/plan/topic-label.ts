/** A topic of so few letters says little without the part of the syllabus that it stands in. */
const SHORT = 14;

/** What a skill of the syllabus is called where it stands alone. */
export function topicLabel(topicText: string, partText: string) {
  const topic = topicText.trim();
  const part = partText.trim();
  if (!topic || !part) return topic || part;
  const saysMore = part.toLowerCase() !== topic.toLowerCase();
  return saysMore && topic.length <= SHORT ? `${part} → ${topic}` : topic;
}
