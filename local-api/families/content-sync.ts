import { createHash } from "node:crypto";
import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { queryOf } from "../checked.ts";

const types = z.string().transform((text) => text.split(","));

/** What reaches a computer by itself: lessons, notes, cards, syllabus and the rest. */
export const contentSync = ({ ledger, switches }: Backend) =>
  new Hono()
    .get("/content/sync", (context) => {
      const asked = queryOf(context, z.object({ types, since: z.iso.datetime() }));
      const page = ledger.page(asked.types, asked.since, switches.syncPage);
      const lessons = ledger.items("lesson");
      return context.json({
        ...page,
        items: page.items.map(({ localId: _, ...item }) => item),
        relationships: page.items.flatMap(({ id, payload }) => {
          const lesson = lessons.find(({ localId }) => localId === payload.related_lesson_id);
          return lesson ? [{ from: lesson.id, to: id, type: "explainer" }] : [];
        }),
      });
    })
    .get("/content/manifest", (context) => {
      const asked = queryOf(context, z.object({ types }));
      const ids = asked.types.map(
        (type) => [type, ledger.items(type).map(({ localId }) => localId)] as const,
      );
      return context.json({
        success: true,
        types: Object.fromEntries(
          ids.map(([type, ids]) => [type, { ids, withheldIds: [], truncated: false }]),
        ),
        hash: createHash("sha256").update(JSON.stringify(ids)).digest("hex"),
      });
    })
    .get("/content/explainers", (context) => {
      const { subject } = queryOf(context, z.object({ subject: z.string().optional() }));
      const explainers = ledger.items("explainer").map(({ payload }) => payload);
      return context.json({ explainers: explainers.filter((one) => !subject || one.subject === subject) });
    });
