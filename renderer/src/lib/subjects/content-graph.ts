import { stored } from "../storage/stored.ts";

/** A link between two items, such as a lesson and its notes, by the server's ids. */
export interface ContentRelationship {
  from: string;
  to: string;
  type: string;
}

/** A synced item with its id on this computer. */
export interface ContentItemIndexEntry {
  localId: string;
  contentType: string;
  title: string;
  subjectSlug: string | null;
}

/** Adds items and links to the index, and removes deleted ones. Without room for them, the old index stays. */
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
    stored.contentRelationships.write([...new Map(all).values()]);
  }
  if (Object.keys(entries).length + withdrawn.length > 0) {
    const index = { ...stored.contentItemIndex.read(), ...entries };
    for (const id of withdrawn) delete index[id];
    stored.contentItemIndex.write(index);
  }
}
