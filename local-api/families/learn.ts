import { learn as endpoints } from "#common/api/learn.ts";
import type { VersionedDoc } from "#common/learn/documents.ts";
import type { Backend } from "../backend.ts";
import { httpError } from "../http-error.ts";
import { publishedCourses } from "../published-courses.ts";
import { routesFor } from "../routes.ts";

/** Lessons, readings and stream cards from content/learn. */
export function learn({ store, sessions }: Backend, courses = publishedCourses()) {
  const all = [...courses.values()];
  const lessons = byId(all.flatMap((course) => course.lessons));
  const readings = byId(all.flatMap((course) => course.readings));
  const cards = byId(all.flatMap((course) => course.cards));

  return routesFor(endpoints, {
    subjects: () => ({
      data: {
        subjects: [...courses].map(([subject, course]) => {
          const practicals = course.readings.filter(({ doc }) => doc.kind === "practical").length;
          const notes = course.readings.length - practicals;
          return { subject, lessons: course.lessons.length, notes, practicals, cards: course.cards.length };
        }),
      },
    }),
    manifest: ({ params }) => ({ data: found(courses, params.subject).manifest }),
    lesson: ({ params }) => ({ data: found(lessons, params.id) }),
    reading: ({ params }) => ({ data: found(readings, params.id) }),
    cardManifest: ({ params }) => ({
      data: { cards: found(courses, params.subject).cards.map(({ hash, doc: { id } }) => ({ id, hash })) },
    }),
    cards: ({ body: { ids } }) => ({
      data: {
        cards: ids.flatMap((id) => {
          const card = cards.get(id);
          return card ? { id, ...card } : [];
        }),
        refused: ids.filter((id) => !cards.has(id)),
      },
    }),
    report({ body, context }) {
      const reports = store.collection("lesson-problems", sessions.account(context).id);
      reports.put(String(reports.all().length), body);
    },
  });
}

const byId = <Doc extends { id: string }>(docs: VersionedDoc<Doc>[]) =>
  new Map(docs.map((versioned) => [versioned.doc.id, versioned]));

function found<Value>(values: Map<string, Value>, id: string) {
  const value = values.get(id);
  if (!value) throw httpError(404);
  return value;
}
