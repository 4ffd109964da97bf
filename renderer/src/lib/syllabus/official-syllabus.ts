import {
  type SyllabusDocument,
  type SyllabusManifestEntry,
  type SyllabusNode,
  syllabus,
} from "#common/api/syllabus.ts";
import { call } from "../api/call.ts";
import { downloadEach } from "../learn/records/download-each.ts";
import { getDoc, putDoc } from "../learn/records/store.ts";

/** A topic with its parts. */
export interface SyllabusTopic {
  id: string;
  title: string;
  subtopics: string[];
}

/** Exam bodies and schools use different names for some subjects. */
const SYLLABUS_ALIASES: Record<string, string[]> = {
  "english-language": ["english-language", "use-of-english"],
  "use-of-english": ["use-of-english", "english-language"],
  "financial-accounting": ["financial-accounting", "principles-of-accounts"],
  "principles-of-accounts": ["principles-of-accounts", "financial-accounting"],
  "civic-education": ["civic-education", "citizenship-and-heritage-studies"],
  "physical-education": ["physical-education", "physical-and-health-education"],
};

const AUTHORITY_ORDER = ["jamb", "waec", "neco", "nerdc"];
const MAX_SUBTOPICS = 14;

/** Loads the list of official documents; offline, returns the cached one. */
export const syllabusManifest = () =>
  downloadSyllabusManifest().catch(async () => (await stored<SyllabusManifestEntry[]>("syl:manifest")) ?? []);

/** Loads a document, which is cached until the next release. Falls back to an older one. */
export const syllabusDocument = (entry: SyllabusManifestEntry) =>
  currentDocument(entry).catch(() => stored<SyllabusDocument>(`syl:${entry.id}`));

/** Downloads the documents of a subject. Rejects if one didn't arrive. */
export const syncSyllabus = (entries: SyllabusManifestEntry[], subject: string) =>
  downloadEach(refsForSubject(entries, subject).map((entry) => () => currentDocument(entry)));

/** Like `syllabusManifest`, but rejects offline. */
export async function downloadSyllabusManifest() {
  const { documents } = await call(syllabus.manifest);
  await putDoc("syl:manifest", "syllabus", "_", 1, "", documents);
  return documents;
}

async function currentDocument(entry: SyllabusManifestEntry) {
  const { id, subject, version, sha256 } = entry;
  const copy = await stored<SyllabusDocument>(`syl:${id}`);
  if (copy?.release.sha256 === sha256) return copy;
  const document = await download(entry);
  await putDoc(`syl:${id}`, "syllabus", subject, version, sha256, document);
  return document;
}

const download = ({ authority, classLevel, subject }: SyllabusManifestEntry) =>
  classLevel
    ? call(syllabus.classDocument, { params: { authority, classLevel, subject } })
    : call(syllabus.document, { params: { authority, subject } });

const stored = <Body>(id: string) => getDoc<Body>(id, "syllabus").catch(() => null);

/** Returns a subject's documents: those of the exam bodies first, then those of the classes. */
export function refsForSubject(entries: SyllabusManifestEntry[], slug: string) {
  const slugs = Object.hasOwn(SYLLABUS_ALIASES, slug) ? SYLLABUS_ALIASES[slug] : [slug];
  const rank = ({ authority }: SyllabusManifestEntry) => AUTHORITY_ORDER.indexOf(authority);
  return entries
    .filter(({ subject }) => slugs?.includes(subject))
    .sort(
      (one, other) => rank(one) - rank(other) || (one.classLevel ?? "").localeCompare(other.classLevel ?? ""),
    );
}

/** Returns a line's title without the punctuation at its end. */
export const nodeText = ({ title }: SyllabusNode) => title.replace(/[;:,.]\s*$/, "").trim();

/** Returns the topics of the subject's first document that has any. */
export async function syllabusTopics(slug: string): Promise<SyllabusTopic[]> {
  for (const entry of refsForSubject(await syllabusManifest(), slug)) {
    const document = await syllabusDocument(entry);
    const topics = topicsOf(document?.outline ?? []);
    if (topics.length > 0) return topics;
  }
  return [];
}

const topicsOf = (outline: SyllabusNode[]): SyllabusTopic[] =>
  outline
    .filter((node) => isTopic(node, outline))
    .map((node) => ({
      id: node.id,
      title: nodeText(node),
      subtopics: outline
        .filter(({ parent }) => parent === node.id)
        .map(nodeText)
        .filter(Boolean)
        .slice(0, MAX_SUBTOPICS),
    }))
    .filter(({ title }) => title.length > 1);

/** True for topics: lines at the top level or directly under a section. Lines under a topic are its parts. */
export const isTopic = (node: SyllabusNode, outline: SyllabusNode[]) =>
  node.kind !== "section" && (!node.parent || parentOf(node, outline)?.kind === "section");

export const parentOf = ({ parent }: SyllabusNode, outline: SyllabusNode[]) =>
  parent ? outline.find(({ id }) => id === parent) : undefined;
