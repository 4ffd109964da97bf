import { createHash } from "node:crypto";
import { contentSync as endpoints } from "#common/api/content-sync.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

export const contentSync = ({ ledger, switches }: Backend) =>
  routesFor(endpoints, {
    page({ query: { types, since } }) {
      const page = ledger.page(types, since, switches.syncPage);
      const lessons = ledger.items("lesson");
      return {
        ...page,
        items: page.items.map(({ localId: _, ...item }) => item),
        relationships: page.items.flatMap(({ id, payload }) => {
          const lesson = lessons.find(({ localId }) => localId === payload.related_lesson_id);
          return lesson ? [{ from: lesson.id, to: id, type: "explainer" }] : [];
        }),
      };
    },
    manifest({ query: { types } }) {
      const ids = types.map((type) => [type, ledger.items(type).map(({ localId }) => localId)] as const);
      return {
        success: true,
        types: Object.fromEntries(
          ids.map(([type, ids]) => [type, { ids, withheldIds: [], truncated: false }]),
        ),
        hash: createHash("sha256").update(JSON.stringify(ids)).digest("hex"),
      };
    },
    explainers({ query: { subject } }) {
      const explainers = ledger.items("explainer").map(({ payload }) => payload);
      return { explainers: explainers.filter((one) => !subject || one.subject === subject) };
    },
  });
