import { groupBy } from "#common/group-by.ts";
import type { LegacySyllabusRow } from "../../../../core/db/rows.ts";
import { publish } from "../../../../core/publish.ts";

export interface SyllabusTopic {
  id: string;
  part: string;
  topic: string;
  content: string;
  subtopics: string[];
  objectives: string[];
  /** Exam bodies such as "jamb". Null if the topic belongs to all of them. */
  examBodies: string[] | null;
}

export const FIRST_BODY = "jamb";

export const topicOf = (row: LegacySyllabusRow): SyllabusTopic => ({
  id: row.id,
  part: row.part ?? "",
  topic: row.topic,
  content: row.content ?? "",
  subtopics: safeParseJSON(row.subtopics, []),
  objectives: safeParseJSON(row.objectives, []),
  examBodies: safeParseJSON(row.exam_bodies, null),
});

/** Returns the exam bodies without duplicates, in order of appearance. */
export const examBodiesOf = (topics: SyllabusTopic[]) => [
  ...new Set([FIRST_BODY, ...topics.flatMap(({ examBodies }) => examBodies ?? [FIRST_BODY])]),
];

export const examinedBy = (body: string, topics: SyllabusTopic[]) =>
  topics.filter(({ examBodies }) => examBodies === null || examBodies.includes(body));

export const groupByPart = (topics: SyllabusTopic[]) => groupBy(topics, ({ part }) => part);
publish({ groupByPart });

/** Shortens "Section A: Part II: Mechanics" to "Mechanics". */
export const shortPart = (part: string) =>
  part.replace(/Section\s+[a-z]:\s*/i, "").replace(/Part\s+[IVX\d]+:\s*/i, "");

/** Accepts a list or its JSON text. */
function safeParseJSON<Otherwise>(value: unknown, otherwise: Otherwise): string[] | Otherwise {
  try {
    const list = typeof value === "string" ? JSON.parse(value) : value;
    return Array.isArray(list) ? list.map(String) : otherwise;
  } catch {
    return otherwise;
  }
}
