import type { SyllabusManifestEntry, SyllabusNode } from "#common/api/syllabus.ts";
import { pathTo } from "../navigation/pages.ts";
import { nodeText, parentOf, refsForSubject } from "./official-syllabus.ts";

/** Lines whose title holds the text, each with all that it stands under. */
export function searched(outline: SyllabusNode[], search: string) {
  const wanted = search.trim().toLowerCase();
  if (wanted === "") return outline;
  const kept = new Set<SyllabusNode>();
  for (const node of outline) {
    if (!node.title.toLowerCase().includes(wanted)) continue;
    // A line that is there already has brought what it stands under.
    for (let line: SyllabusNode | undefined = node; line && !kept.has(line); line = parentOf(line, outline))
      kept.add(line);
  }
  return outline.filter((node) => kept.has(node));
}

/** Leads to the lesson about a line; a part of a topic is taught as that. */
export function teachingOf(node: SyllabusNode, outline: SyllabusNode[], subject: string) {
  const parent = parentOf(node, outline);
  return parent && parent.kind !== "section"
    ? teachHref(subject, nodeText(parent), nodeText(node))
    : teachHref(subject, nodeText(node));
}

export const teachHref = (subject: string, topic: string, subtopic?: string) =>
  pathTo("learn/v2/teach", { subject, topic, subtopic });

/** The student's own subjects that have a document or, when none has, every subject that an exam body examines. */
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
