import { readdirSync } from "node:fs";
import { faultsIn } from "./faults.ts";
import { readSubject } from "./subject-folder.ts";

/** Reads all subjects, or the named ones, and returns them with their faults. */
export function readContent(folder: string, slugs = slugsIn(folder)) {
  const read = slugs.map((slug) => readSubject(folder, slug));
  const subjects = read.map(({ subject }) => subject);
  // If a file is invalid, references to it would be reported as faults, too, so only its own faults are.
  const faults = read.flatMap(({ subject, faults }) => (faults.length > 0 ? faults : faultsIn(subject)));

  // Topic ids must be unique over all subjects, because questions and progress refer to them without a subject.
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
