import type { SyllabusManifestEntry, SyllabusNode } from "#common/api/syllabus.ts";
import { pathTo } from "../navigation/pages.ts";
import { nodeText, parentOf, refsForSubject } from "./official-syllabus.ts";

/** Returns the lines that match the search, with all their parents. */
export function searched(outline: SyllabusNode[], search: string) {
  const wanted = search.trim().toLowerCase();
  if (wanted === "") return outline;
  const kept = new Set<SyllabusNode>();
  for (const node of outline) {
    if (!node.title.toLowerCase().includes(wanted)) continue;
    // Stops at lines that are included already, with their parents.
    for (let line: SyllabusNode | undefined = node; line && !kept.has(line); line = parentOf(line, outline))
      kept.add(line);
  }
  return outline.filter((node) => kept.has(node));
}

/** Returns the link to the tutor's lesson on a line. Parts are taught within their topic. */
export function teachingOf(node: SyllabusNode, outline: SyllabusNode[], subject: string) {
  const parent = parentOf(node, outline);
  return parent && parent.kind !== "section"
    ? teachHref(subject, nodeText(parent), nodeText(node))
    : teachHref(subject, nodeText(node));
}

export const teachHref = (subject: string, topic: string, subtopic?: string) =>
  pathTo("learn/v2/teach", { subject, topic, subtopic });

/** Returns the student's subjects that have a document; if none has, all subjects with one. */
export function subjectsWithSyllabus(entries: SyllabusManifestEntry[], installed: string[]) {
  const own = installed.filter((slug) => refsForSubject(entries, slug).length > 0);
  if (own.length > 0) return [...new Set(own)];
  const examined = entries.filter(({ authority }) => authority !== "nerdc").map(({ subject }) => subject);
  return [...new Set(examined)].sort();
}

const AUTHORITY_LABELS: Record<string, string> = { jamb: "JAMB", waec: "WAEC", neco: "NECO", nerdc: "Class" };

export function documentLabel({ authority, classLevel }: SyllabusManifestEntry) {
  const label = AUTHORITY_LABELS[authority] ?? authority.toUpperCase();
  return authority === "nerdc" ? `${label} (${classLevel?.toUpperCase() ?? ""})` : label;
}
