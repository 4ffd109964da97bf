/** The initials of the first and last name, shown as avatar. */
export function initials(name: string) {
  const words = name.trim().split(/\s+/);
  const ends = words.length > 1 ? [words[0], words.at(-1)] : words;
  // By code point, as indexing would cut an emoji in two.
  return (
    ends
      .map((word = "") => [...word][0] ?? "")
      .join("")
      .toUpperCase() || "?"
  );
}
