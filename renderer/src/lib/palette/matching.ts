interface Searchable {
  label: string;
  /** Searched as well, never shown. */
  words?: string;
}

/** More than anyone looks through; each further one would hold up the next letter. */
const MOST = 20;

/** The entries that hold every typed word; those whose own name holds the text come first. */
export function matching<Entry extends Searchable>(entries: readonly Entry[], typed: string) {
  const text = typed.trim().toLowerCase();
  if (!text) return entries;
  const words = text.split(/\s+/);
  return entries
    .map((entry) => ({ entry, label: entry.label.toLowerCase(), others: entry.words?.toLowerCase() ?? "" }))
    .filter(({ label, others }) => words.every((word) => label.includes(word) || others.includes(word)))
    .map(({ entry, label, others }) => ({ entry, distance: distanceOf(text, label, others) }))
    .sort((one, other) => one.distance - other.distance)
    .slice(0, MOST)
    .map(({ entry }) => entry);
}

/** People type the beginning of a word, and mostly of one that they have seen. */
function distanceOf(text: string, label: string, others: string) {
  const begins = (words: string) => ` ${words}`.includes(` ${text}`);
  return [begins(label), label.includes(text), begins(others)].findIndex(Boolean) >>> 0;
}
