import type { ManifestReading, ReadingDoc, ReadingKind, SubjectManifest } from "#common/learn/documents.ts";
import { blocksText } from "./lesson-search.ts";
import { localManifests, localReading, localSubjects } from "./records/store.ts";
import { fetchReading, hasReadings, syncReadings } from "./records/sync-documents.ts";

interface ReadingUnit {
  id: string;
  title: string;
  readings: ManifestReading[];
}

const WORDS_A_MINUTE = 130;

/** The subjects that have readings of this kind. */
export const subjectsWith = (kind: ReadingKind, manifests: SubjectManifest[]) =>
  manifests
    .filter(({ readings = [] }) => readings.some((reading) => reading.kind === kind))
    .toSorted((one, other) => one.subject.localeCompare(other.subject));

export const readingsByUnit = ({ units, readings = [] }: SubjectManifest, kind: ReadingKind): ReadingUnit[] =>
  units
    .map(({ id, title }) => ({
      id,
      title,
      readings: readings.filter((reading) => reading.unitId === id && reading.kind === kind),
    }))
    .filter(({ readings }) => readings.length > 0);

export function readingMinutes({ sections }: Pick<ReadingDoc, "sections">) {
  const words = sections.flatMap(({ blocks }) => blocksText(blocks).split(/\s+/).filter(Boolean));
  return Math.max(1, Math.round(words.length / WORDS_A_MINUTE));
}

export interface ReadingLists {
  manifests: SubjectManifest[];
  /** There is something to read, but this computer has never got hold of it. */
  isOutOfReach: boolean;
}

/** Shows the lists that are on the computer, then those of the server as far as it can be reached. */
export async function loadReadingLists(show: (lists: ReadingLists) => void) {
  const showStored = async () => {
    const [manifests, index] = await Promise.all([localManifests(), localSubjects()]);
    const isOutOfReach = manifests.length === 0 && (!index || index.subjects.some(hasReadings));
    show({ manifests, isOutOfReach });
  };
  if ((await localManifests()).some(({ readings = [] }) => readings.length > 0)) await showStored();
  // The readings themselves go on arriving while the student chooses.
  await new Promise<void>((done) => void syncReadings(() => done()).then(done));
  await showStored();
}

/** The reading, from this computer or from the server; null when neither has it. */
export async function ensureReading(id: string) {
  if (!id) return null;
  const stored = (await localReading(id)) ?? (await fetchReading(id, await localManifests()));
  if (stored) return stored;
  // The student reads it while all others arrive.
  await new Promise<void>((done) => {
    const open = async (manifests: SubjectManifest[]) => {
      if (await fetchReading(id, manifests)) done();
    };
    void syncReadings(open).then(done);
  });
  return localReading(id);
}
