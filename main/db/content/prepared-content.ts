import { CONTENT_LISTS, type ContentList } from "#common/package-format.ts";
import type { ContentRow, PackagePayload } from "#common/records.ts";
import { toStoredRow } from "./content-rows.ts";
import type { RowValues } from "./write-rows.ts";

/** Content as the bank stores it, ready to be written. */
export type PreparedContent = { [List in ContentList]?: PreparedRows };

interface PreparedRows extends RowValues {
  /** The ids of all rows, also of those that were left out because no page could show them. */
  ids: string[];
}

export function prepareContent(slug: string, content: PackagePayload) {
  const prepared: PreparedContent = {};
  for (const list of CONTENT_LISTS) {
    const rows = content[list];
    if (!rows?.length) continue;
    const stored: object[] = rows
      .filter(isComplete[list])
      .flatMap((row) => readable(() => toStoredRow[list](slug, row)));
    prepared[list] = {
      ids: rows.map(({ id }) => String(id)),
      keys: Object.keys(stored[0] ?? {}),
      rows: stored.map(Object.values),
    };
  }
  return prepared;
}

/** One bad row costs that row and not the subject. */
function readable<Row>(read: () => Row) {
  try {
    return [read()];
  } catch {
    return [];
  }
}

/** A written question's marking scheme stands in its explanation. */
const isComplete: Record<ContentList, (row: ContentRow) => unknown> = {
  questions: (row) => row.questionText && (row.questionType === "theory" || row.correctAnswer),
  questionGroups: (row) => row.id && row.body,
  flashcards: (row) => row.front && row.back,
  syllabus: (row) => row.topic,
  library: (row) => row.title,
};
