import { toBundleSlug } from "#common/slugs.ts";
import { stored } from "~/lib/storage/stored.ts";
import shipped from "../../../../content/legacy/practicals.json";
import { publish } from "../../publish.ts";
import type { Practical } from "./practical.ts";

/** Every call reads the storage again, so that practicals from the server appear as soon as they are synced. */
export const PracticalsData = {
  PRACTICALS_SUBJECTS: { has: (subject: string) => getPracticalsForSubject(subject).length > 0 },
  getPracticalsForSubject,
  getPracticalById: (id: string) => catalogue().find((practical) => practical.id === id),
};
publish({ PracticalsData });

function getPracticalsForSubject(name: string) {
  const slug = toBundleSlug(name);
  return catalogue().filter(({ subject, subjectSlug }) => subject === name || subjectSlug === slug);
}

/** Includes the built-in practicals only until the content has been reconciled with the server for the first time. */
function catalogue() {
  const first = stored.catalogReconciledAt.read() ? [] : (shipped as Practical[]);
  const synced = stored.syncedPracticals.read() as Practical[];
  return [...new Map([...first, ...synced].map((practical) => [practical.id, practical])).values()];
}
