/** A member's face: the first letters of the first and the last name. */
export function initials(name: string) {
  const words = name.trim().split(/\s+/);
  const ends = words.length > 1 ? [words[0], words.at(-1)] : words;
  // By character, not by code unit, which would cut an emoji in two.
  return (
    ends
      .map((word = "") => [...word][0] ?? "")
      .join("")
      .toUpperCase() || "?"
  );
}
