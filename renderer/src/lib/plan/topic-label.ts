/** Topics up to this length are too vague without the name of their part of the syllabus. */
const SHORT = 14;

/** Returns a name for a skill that makes sense without the rest of the syllabus. */
export function topicLabel(topicText: string, partText: string) {
  const topic = topicText.trim();
  const part = partText.trim();
  if (!topic || !part) return topic || part;
  const saysMore = part.toLowerCase() !== topic.toLowerCase();
  return saysMore && topic.length <= SHORT ? `${part} → ${topic}` : topic;
}
