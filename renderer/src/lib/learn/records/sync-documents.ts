import { CARDS_AT_ONCE, learn } from "#common/api/learn.ts";
import type { LessonDoc, SubjectIndexEntry, SubjectManifest, VersionedDoc } from "#common/learn/documents.ts";
import { call } from "~/lib/api/call.ts";
import type { DocKind } from "./learning-tables.ts";
import { getDoc, localManifests, localReading, putDoc, removeDoc, storedDocs } from "./store.ts";

/* Downloads lessons, readings and cards. Documents that haven't changed are not downloaded again. */

export async function fetchSubjects() {
  const index = await call(learn.subjects);
  await putDoc("subjects", "manifest", "_", 1, "", index);
  return index;
}

/** Downloads a subject's manifest, lessons and readings. */
export const syncSubject = singleFlightBySubject(downloadDocuments);

/** Downloads the manifest and cards of a subject's stream. */
export const syncCards = singleFlightBySubject(downloadCards);

/** Shares a running download between callers, so that the student pays for it only once. */
function singleFlightBySubject<Manifest>(
  download: (subject: string, manifest?: Manifest) => Promise<Manifest>,
) {
  const underWay = new Map<string, Promise<Manifest>>();
  /** `manifest` is the newest one, if the caller has just fetched it. */
  return (subject: string, manifest?: Manifest) => {
    const sync = underWay.get(subject) ?? download(subject, manifest).finally(() => underWay.delete(subject));
    underWay.set(subject, sync);
    return sync;
  };
}

/** Downloads the notes and practicals of all subjects. `onListed` runs as soon as their lists have arrived. */
export async function syncReadings(onListed: (manifests: SubjectManifest[]) => unknown = () => {}) {
  try {
    const { subjects } = await fetchSubjects();
    const asked = subjects.filter(hasReadings).map(({ subject }) => fetchManifest(subject));
    const manifests = (await Promise.allSettled(asked)).flatMap((manifest) =>
      manifest.status === "fulfilled" ? manifest.value : [],
    );
    await onListed(manifests);
    await Promise.allSettled(manifests.map((manifest) => syncSubject(manifest.subject, manifest)));
  } catch {
    // Ignore the failure: readings on this computer still open.
  }
}

/** Returns a reading, downloaded first if a manifest lists it. Null if it isn't available. */
export async function fetchReading(id: string, manifests: SubjectManifest[]) {
  const listed = manifests.find(({ readings = [] }) => readings.some((reading) => reading.id === id));
  if (listed) await downloadReading(listed.subject, id).catch(() => {});
  return localReading(id);
}

export const hasReadings = ({ notes = 0, practicals = 0 }: SubjectIndexEntry) => notes + practicals > 0;

async function downloadCards(subject: string) {
  const manifest = await call(learn.cardManifest, { params: { subject } });
  await putDoc(`cards:${subject}`, "manifest", subject, 1, "", manifest);
  const changed = await dropUnlisted("card", subject, manifest.cards);
  if (changed.length > 0)
    await fetchCards(
      subject,
      changed.map(({ id }) => id),
    );
  return manifest;
}

/** Downloads cards in batches. If one fails, the earlier ones stay. */
export async function fetchCards(subject: string, ids: string[]) {
  const fetched = { got: [] as string[], refused: [] as unknown[] };
  for (let from = 0; from < ids.length; from += CARDS_AT_ONCE) {
    const body = { ids: ids.slice(from, from + CARDS_AT_ONCE) };
    const { cards, refused } = await call(learn.cards, { body });
    for (const { id, version, hash, doc } of cards) {
      await putDoc(id, "card", subject, version, hash, doc);
      fetched.got.push(id);
    }
    fetched.refused.push(...refused);
  }
  return fetched;
}

/** Returns a lesson from this computer or the server, or null if neither has it. */
export async function ensureLesson(lessonId: string) {
  const stored = await getDoc<LessonDoc>(lessonId, "lesson");
  if (stored) return stored;
  const found = await findLesson(lessonId).catch(() => null);
  if (!found) return null;
  const { subject, manifest } = found;
  await downloadLesson(subject, lessonId).catch(() => {});
  // Don't wait: the subject's other lessons download while the student reads.
  syncSubject(subject, manifest).catch(() => {});
  return getDoc<LessonDoc>(lessonId, "lesson");
}

/** Finds the subject of a lesson. Also returns the manifest if it was just fetched. */
async function findLesson(lessonId: string): Promise<{ subject: string; manifest?: SubjectManifest } | null> {
  const lists = (manifest: SubjectManifest) => manifest.lessons.some(({ id }) => id === lessonId);
  const known = (await localManifests()).find(lists);
  if (known) return { subject: known.subject };
  for (const { subject, lessons } of (await fetchSubjects()).subjects) {
    if (lessons === 0) continue;
    const manifest = await fetchManifest(subject).catch(() => null);
    if (manifest && lists(manifest)) return { subject, manifest };
  }
  return null;
}

async function downloadDocuments(subject: string, fetched?: SubjectManifest) {
  const manifest = fetched ?? (await fetchManifest(subject));
  const readings = (manifest.readings ?? []).map(({ id, hash }) => ({ id: `reading:${id}`, hash }));
  // Ignore a failed download: the old hash stays, so the next sync tries again.
  for (const lesson of await dropUnlisted("lesson", subject, manifest.lessons))
    if (!(await isUpToDate("lesson", lesson))) await downloadLesson(subject, lesson.id).catch(() => {});
  for (const reading of await dropUnlisted("reading", subject, readings))
    if (!(await isUpToDate("reading", reading)))
      await downloadReading(subject, reading.id.slice("reading:".length)).catch(() => {});
  return manifest;
}

async function fetchManifest(subject: string) {
  const manifest = await call(learn.manifest, { params: { subject } });
  await putDoc(`manifest:${subject}`, "manifest", subject, 1, "", manifest);
  return manifest;
}

const downloadLesson = async (subject: string, id: string) =>
  keep(id, "lesson", subject, await call(learn.lesson, { params: { id } }));

const downloadReading = async (subject: string, id: string) =>
  keep(`reading:${id}`, "reading", subject, await call(learn.reading, { params: { id } }));

const keep = (id: string, kind: DocKind, subject: string, { version, hash, doc }: VersionedDoc<unknown>) =>
  putDoc(id, kind, subject, version, hash, doc);

/** Returns true if the document is up to date. The student may have opened it since the list was made. */
const isUpToDate = async (kind: DocKind, { id, hash }: Listed) =>
  (await storedDocs(kind)).some((doc) => doc.id === id && doc.hash === hash);

interface Listed {
  id: string;
  hash: string;
}

/** Removes documents that are no longer listed. Returns those that are missing or outdated. */
async function dropUnlisted(kind: DocKind, subject: string, listed: Listed[]) {
  const hashes = new Map((await storedDocs(kind, subject)).map(({ id, hash }) => [id, hash]));
  const wanted = new Set(listed.map(({ id }) => id));
  for (const id of hashes.keys()) if (!wanted.has(id)) await removeDoc(id, kind);
  return listed.filter(({ id, hash }) => hashes.get(id) !== hash);
}
