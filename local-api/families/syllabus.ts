import { createHash } from "node:crypto";
import { syllabus as endpoints, type SyllabusNode } from "#common/api/syllabus.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { routesFor } from "../routes.ts";
import { worldFile } from "../world.ts";

/** A line, or a line with its sub-lines. */
type Line = string | Record<string, Line[]>;

interface Written {
  authority: string;
  classLevel?: string;
  subject: string;
  version: number;
  /** The numbering style of each level. */
  markers: (string | number)[];
  /** Page number of each top-level line. */
  pages: number[];
  sections?: Record<string, Line[]>;
  topics?: Line[];
}

interface World {
  authorities: Record<string, { name: string; attribution: string }>;
  documents: Written[];
}

export const syllabus = (_: Backend) => {
  let made: ReturnType<typeof documentsOf> | undefined;
  const documents = () => {
    made ??= documentsOf(worldFile<World>("syllabus"));
    return made;
  };
  const documentAt = (wanted: { authority: string; classLevel?: string; subject: string }) => {
    const found = documents().find(
      ({ entry }) =>
        entry.authority === wanted.authority &&
        entry.classLevel === wanted.classLevel &&
        entry.subject === wanted.subject,
    );
    if (!found) throw httpError(404);
    return { data: found.document };
  };
  return routesFor(endpoints, {
    manifest: () => ({ data: { documents: documents().map(({ entry }) => entry) } }),
    document: ({ params }) => documentAt(params),
    classDocument: ({ params }) => documentAt(params),
  });
};

const documentsOf = ({ authorities, documents }: World) =>
  documents.map((written) => {
    const { authority, classLevel, subject, version } = written;
    const id = [authority, classLevel, subject].filter(Boolean).join("-");
    const outline = outlineOf(written);
    const sha256 = createHash("sha256").update(JSON.stringify(outline)).digest("hex");
    const { name = authority, attribution = "" } = authorities[authority] ?? {};
    return {
      entry: { id, authority, classLevel, subject, version, sha256 },
      document: {
        id,
        kind: "syllabus",
        subject,
        classLevel,
        authority: { name },
        release: { sha256 },
        source: { publisher: name, attribution },
        outline,
      },
    };
  });

function outlineOf({ sections, topics = [], markers, pages }: Written) {
  const outline: SyllabusNode[] = [];
  const add = (lines: Line[], depth: number, parent?: SyllabusNode) => {
    for (const [place, line] of lines.entries()) {
      const [[title, below]] =
        typeof line === "string" ? [[line, []]] : (Object.entries(line) as [[string, Line[]]]);
      const node = {
        id: parent ? `${parent.id}.${place + 1}` : String(place + 1),
        parent: parent?.id,
        depth,
        kind: sections && depth === 0 ? "section" : "topic",
        marker: markerOf(markers[depth], place),
        title,
        page: parent ? parent.page : pages[place],
      };
      outline.push(node);
      add(below, depth + 1, node);
    }
  };
  add(sections ? Object.entries(sections).map(([title, below]) => ({ [title]: below })) : topics, 0);
  return outline;
}

const ROMAN = ["i", "ii", "iii", "iv", "v", "vi", "vii", "viii", "ix", "x", "xi", "xii"];

/** Returns a line's number in its style: the third one is "C", "3.", "(c)" or "(iii)". */
function markerOf(kind: string | number | undefined, place: number) {
  const letter = String.fromCharCode(97 + place);
  const roman = ROMAN[place] ?? "";
  if (kind === "A") return letter.toUpperCase();
  if (kind === "I") return roman.toUpperCase();
  if (kind === 1) return `${place + 1}.`;
  return kind === "i" ? `(${roman})` : `(${letter})`;
}
