const MIN_LENGTH = 2;

/** Whether there is enough to look for. */
export const isQuery = (query: string) => query.trim().length >= MIN_LENGTH;

/**
 * Highlights all matches, ignoring case, and counts them. Searches the displayed text, not the HTML, so "&amp;" is
 * one character.
 */
export function highlightMatches(html: string, query: string) {
  if (!isQuery(query)) return { html, count: 0 };
  const literal = query.trim().replace(/[\\^$.*+?()[\]{}|]/g, "\\$&");
  const { body } = new DOMParser().parseFromString(html, "text/html");
  const count = textsIn(body).reduce((sum, text) => sum + mark(text, new RegExp(`(${literal})`, "gi")), 0);
  return { html: body.innerHTML, count };
}

function textsIn(body: HTMLElement) {
  const walk = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walk.nextNode()) texts.push(walk.currentNode as Text);
  // Formulas have a second, invisible copy for screen readers.
  return texts.filter((text) => !text.parentElement?.closest("math"));
}

function mark(text: Text, pattern: RegExp) {
  // `split` with a group returns the matches at odd indexes.
  const pieces = text.data.split(pattern);
  if (pieces.length === 1) return 0;
  text.replaceWith(
    ...pieces.map((piece, at) => {
      if (at % 2 === 0) return piece;
      const found = document.createElement("mark");
      found.textContent = piece;
      return found;
    }),
  );
  return (pieces.length - 1) / 2;
}
