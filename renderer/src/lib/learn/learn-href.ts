import { type PagePath, pathTo } from "../navigation/pages.ts";

/** The addresses of all pages in the learn area. */
export const learnHref = {
  cover: pathTo("learn"),
  home: pathTo("learn/v2"),
  subject: (subject: string) => pathTo("learn/v2/subject", { s: subject }),
  /** Opens the lesson, at a certain step if `step` is given. */
  lesson: (id: string, step?: string) => pathTo("learn/v2/lesson", { id, step }),
  review: pathTo("learn/v2/review"),
  unitTest: (unit: string, title?: string) => pathTo("learn/v2/unit-test", { unit, title }),
  search: pathTo("learn/v2/search"),
  stream: (subject?: string) => pathTo("learn/v2/stream", { subject }),
  flashcards: pathTo("learn/v2/flashcards"),
  revision: pathTo("learn/v2/revision"),
  notes: (kind?: string) => pathTo("learn/v2/notes", { kind: kind === "practical" ? kind : undefined }),
  reading: (id: string) => pathTo("learn/v2/reading", { id }),
  practise: (subject?: string) => pathTo("tests", { subject }),
};

const NEW_HOMES = new Map<string, PagePath>([
  ["lessons", learnHref.home],
  ["notes", learnHref.notes()],
  ["practicals", learnHref.notes("practical")],
  ["flashcards", learnHref.flashcards],
  ["explainer", pathTo("learn/v2/explain")],
]);

/** Returns the page that replaces an older page of the learn area. */
export function newHomeFor(path: string) {
  const [page = ""] = path.split("/").filter(Boolean);
  return NEW_HOMES.get(page) ?? learnHref.cover;
}
