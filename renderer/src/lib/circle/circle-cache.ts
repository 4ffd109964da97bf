import type { QueryClient } from "@tanstack/react-query";
import type {
  CircleComment,
  CircleHub,
  CirclePerson,
  CirclePost,
  CircleProfile,
  CircleQuestion,
} from "#common/api/circle-records.ts";
import { isRecord } from "#common/is-record.ts";

/** Whatever Circle's screens have read from the server is kept under names that begin with this one. */
export const CIRCLE = "circle";

/*
 * A post can stand in several feeds, in the saved ones and in its thread. A change reaches all of them, so that
 * no two screens say different things about it.
 */

export const changePost = (cache: QueryClient, id: string, change: (post: CirclePost) => CirclePost) =>
  changeRecords(cache, (record) =>
    record.id === id && "hub" in record ? change(record as unknown as CirclePost) : record,
  );

export const changeComment = (
  cache: QueryClient,
  id: string,
  change: (comment: CircleComment) => CircleComment,
) =>
  changeRecords(cache, (record) =>
    record.id === id && "parentId" in record ? change(record as unknown as CircleComment) : record,
  );

export const changeHub = (cache: QueryClient, slug: string, change: (hub: CircleHub) => CircleHub) =>
  changeRecords(cache, (record) =>
    record.slug === slug && "members" in record ? change(record as unknown as CircleHub) : record,
  );

export const changeProfile = (
  cache: QueryClient,
  person: string,
  change: (profile: CircleProfile) => CircleProfile,
) =>
  changeRecords(cache, (record) =>
    "followers" in record && (record.person as CirclePerson).id === person
      ? change(record as unknown as CircleProfile)
      : record,
  );

export const replaceQuestion = (cache: QueryClient, question: CircleQuestion) =>
  changeRecords(cache, (record) => (record.questionId === question.questionId ? question : record));

/** Takes posts and replies out of every list. */
export const takeAway = (cache: QueryClient, isGone: (written: CirclePost | CircleComment) => boolean) =>
  changeRecords(cache, (record) =>
    "author" in record && isGone(record as unknown as CirclePost | CircleComment) ? null : record,
  );

/**
 * Gives a changed record, the same one, or null to take it out of its list. It may meet a record that has the
 * change already, and must then leave it as it is.
 */
type Change = (record: Record<string, unknown>) => object | null;

/** The changes made while the server was being read; emptied when nothing is read any more. */
const changes: Change[] = [];
let readsUnderWay = 0;

/** Reads from the server. An answer that took long knows nothing of what the student has done since, so that is added. */
export async function readWithLaterChanges<Data>(read: () => Promise<Data>) {
  const known = changes.length;
  readsUnderWay++;
  try {
    const data = await read();
    return changes.slice(known).reduce<unknown>(changedIn, data) as Data;
  } finally {
    readsUnderWay--;
    if (readsUnderWay === 0) changes.length = 0;
  }
}

function changeRecords(cache: QueryClient, change: Change) {
  if (readsUnderWay > 0) changes.push(change);
  for (const query of cache.getQueryCache().findAll({ queryKey: [CIRCLE] })) {
    const data = changedIn(query.state.data, change);
    // Not `setQueryData`, which would call what failed or is out of date fresh again.
    if (data !== query.state.data) query.setState({ ...query.state, data });
  }
}

/** What has not changed stays the same object, so that only what did is drawn again. */
function changedIn(value: unknown, change: Change): unknown {
  if (Array.isArray(value)) {
    const entries = value.map((entry) => changedIn(entry, change)).filter((entry) => entry !== null);
    const isSame = entries.length === value.length && entries.every((entry, place) => entry === value[place]);
    return isSame ? value : entries;
  }
  if (!isRecord(value)) return value;
  const changed = change(value);
  if (changed !== value) return changed;
  const fields = Object.entries(value).map(([name, field]) => [name, changedIn(field, change) ?? field]);
  return fields.every(([name, field]) => field === value[name as string])
    ? value
    : Object.fromEntries(fields);
}
