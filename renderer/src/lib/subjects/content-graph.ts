import { stored } from "../storage/stored.ts";

/** Says that two items belong together, such as a lesson and its notes. Both ends are the server's ids. */
export interface ContentRelationship {
  from: string;
  to: string;
  type: string;
}

/** What the server knows under an id of its own, as this computer knows it. */
export interface ContentItemIndexEntry {
  localId: string;
  contentType: string;
  title: string;
  subjectSlug?: string;
}

/** Adds to what is known of the server's items and how they belong together, and forgets those withdrawn. */
export function updateContentGraph(
  relationships: ContentRelationship[],
  entries: Record<string, ContentItemIndexEntry>,
  withdrawn: string[],
) {
  if (relationships.length + withdrawn.length > 0) {
    const gone = new Set(withdrawn);
    const all = [...stored.contentRelationships.read(), ...relationships]
      .filter(({ from, to }) => !gone.has(from) && !gone.has(to))
      .map(({ from, to, type }) => [JSON.stringify([from, to, type]), { from, to, type }] as const);
    stored.contentRelationships.keep([...new Map(all).values()]);
  }
  if (Object.keys(entries).length + withdrawn.length > 0) {
    const index = { ...stored.contentItemIndex.read(), ...entries };
    for (const id of withdrawn) delete index[id];
    stored.contentItemIndex.keep(index);
  }
}
