import { readdirSync } from "node:fs";
import { faultsIn } from "./faults.ts";
import { readSubject } from "./subject-folder.ts";

/** Every subject that is written, or those named, and what is wrong with them. */
export function readContent(folder: string, slugs = slugsIn(folder)) {
  const read = slugs.map((slug) => readSubject(folder, slug));
  const subjects = read.map(({ subject }) => subject);
  // Where a file breaks its form, everything that refers to it would be told as a fault too.
  const faults = read.flatMap(({ subject, faults }) => (faults.length > 0 ? faults : faultsIn(subject)));

  // Questions and progress name a topic by its id alone, whatever its subject.
  const ownerOf = new Map<string, string>();
  for (const { slug, topics } of subjects)
    for (const { id } of topics) {
      const owner = ownerOf.get(id) ?? slug;
      ownerOf.set(id, owner);
      if (owner !== slug) faults.push(`${slug}/subject.yaml ${id}: ${owner} has a topic of this id`);
    }
  return { subjects, faults };
}

/** Folders beside those of the subjects. */
const OTHER_CONTENT = ["learn", "world", "legacy"];

export const slugsIn = (folder: string) =>
  readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isDirectory() && !OTHER_CONTENT.includes(entry.name))
    .map((entry) => entry.name)
    .sort();
