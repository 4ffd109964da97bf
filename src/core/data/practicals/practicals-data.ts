import { toBundleSlug } from "#common/slugs.ts";
import { stored } from "~/lib/storage/stored.ts";
import shipped from "../../../../content/legacy/practicals.json";
import type { Practical } from "./practical.ts";

/** Read anew with each question, so that what the server has sent meanwhile is there at once. */
export const PracticalsData = {
  PRACTICALS_SUBJECTS: { has: (subject: string) => getPracticalsForSubject(subject).length > 0 },
  getPracticalsForSubject,
  getPracticalById: (id: string) => catalogue().find((practical) => practical.id === id),
};

function getPracticalsForSubject(name: string) {
  const slug = toBundleSlug(name);
  return catalogue().filter(({ subject, subjectSlug }) => subject === name || subjectSlug === slug);
}

/** What ships stands in until this computer has once compared its content with the server's. */
function catalogue() {
  const first = stored.catalogReconciledAt.read() ? [] : (shipped as Practical[]);
  const synced = stored.syncedPracticals.read() as Practical[];
  return [...new Map([...first, ...synced].map((practical) => [practical.id, practical])).values()];
}
