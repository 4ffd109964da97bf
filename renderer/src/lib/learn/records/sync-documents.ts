import { CARDS_AT_ONCE, learn } from "#common/api/learn.ts";
import type { LessonDoc, SubjectIndexEntry, SubjectManifest, VersionedDoc } from "#common/learn/documents.ts";
import { call } from "~/lib/api/call.ts";
import type { DocKind } from "./learning-tables.ts";
import { getDoc, localManifests, localReading, putDoc, removeDoc, storedDocs } from "./store.ts";

/* Brings what the learn area teaches to this computer. Only what has changed is downloaded again. */

export async function fetchSubjects() {
  const index = await call(learn.subjects);
  await putDoc("subjects", "manifest", "_", 1, "", index);
  return index;
}

/** Manifest, lessons and readings of a subject. */
export const syncSubject = singleFlightBySubject(downloadDocuments);

/** Manifest and cards of a subject's stream. */
export const syncCards = singleFlightBySubject(downloadCards);

/** Several screens may ask for a subject at once; the student pays for one download. */
function singleFlightBySubject<Manifest>(
  download: (subject: string, manifest?: Manifest) => Promise<Manifest>,
) {
  const underWay = new Map<string, Promise<Manifest>>();
  /** Who has the newest manifest brings it along. */
  return (subject: string, manifest?: Manifest) => {
    const sync = underWay.get(subject) ?? download(subject, manifest).finally(() => underWay.delete(subject));
    underWay.set(subject, sync);
    return sync;
  };
}

/**
 * The notes and practicals of every subject that has some. They can be listed long before all are here: what
 * `onListed` does is done first.
 */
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
    // What is on the computer can be read all the same.
  }
}

/** The one reading, if one of the subjects lists it and the server can be reached. */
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

/** What calls before a failed one have brought stays. */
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

/** The lesson, from this computer or from the server; null when neither has it. */
export async function ensureLesson(lessonId: string) {
  const stored = await getDoc<LessonDoc>(lessonId, "lesson");
  if (stored) return stored;
  const found = await findLesson(lessonId).catch(() => null);
  if (!found) return null;
  const { subject, manifest } = found;
  await downloadLesson(subject, lessonId).catch(() => {});
  // The student reads while the subject's other lessons arrive.
  syncSubject(subject, manifest).catch(() => {});
  return getDoc<LessonDoc>(lessonId, "lesson");
}

/** The subject that lists the lesson, with its manifest if that was fetched for it. */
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
  // One that fails is tried again at the next sync, as its stored hash is still the old one.
  for (const lesson of await dropUnlisted("lesson", subject, manifest.lessons))
    if (!(await isHere("lesson", lesson))) await downloadLesson(subject, lesson.id).catch(() => {});
  for (const reading of await dropUnlisted("reading", subject, readings))
    if (!(await isHere("reading", reading)))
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

/** The student may have opened it since the list was made. */
const isHere = async (kind: DocKind, { id, hash }: Listed) =>
  (await storedDocs(kind)).some((doc) => doc.id === id && doc.hash === hash);

interface Listed {
  id: string;
  hash: string;
}

/** Removes the subject's documents that are no longer listed. Answers those that are missing or have changed. */
async function dropUnlisted(kind: DocKind, subject: string, listed: Listed[]) {
  const hashes = new Map((await storedDocs(kind, subject)).map(({ id, hash }) => [id, hash]));
  const wanted = new Set(listed.map(({ id }) => id));
  for (const id of hashes.keys()) if (!wanted.has(id)) await removeDoc(id, kind);
  return listed.filter(({ id, hash }) => hashes.get(id) !== hash);
}
