import type { CircleFeedPage } from "#common/api/circle-records.ts";

/** The posts of a feed as far as the student has read on. */
export interface Feed extends CircleFeedPage {
  /** Further pages were added to the first one. */
  isGrown?: boolean;
}

/** Posts move down while others are written, so a page may begin with some that are there already. */
export function grown(known: Feed, after: string, more: CircleFeedPage): Feed {
  // Read anew in the meantime: the page would not join on to it.
  if (known.next !== after) return known;
  return { posts: [...known.posts, ...without(known.posts, more.posts)], next: more.next, isGrown: true };
}

/** Puts a new first page in place of the old one. The pages after it stay, as the student may be reading there. */
export function feedBegunAnew(first: CircleFeedPage, known?: Feed): Feed {
  if (!known?.isGrown) return first;
  const joint = known.posts.findIndex(({ id }) => id === first.posts.at(-1)?.id);
  // So much is new that posts would be missing in between.
  if (joint < 0) return first;
  return { ...known, posts: [...first.posts, ...without(first.posts, known.posts.slice(joint + 1))] };
}

function without(known: Feed["posts"], posts: Feed["posts"]) {
  const ids = new Set(known.map(({ id }) => id));
  return posts.filter(({ id }) => !ids.has(id));
}
