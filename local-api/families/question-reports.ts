import { Hono } from "hono";
import * as z from "zod";
import type { Backend } from "../backend.ts";
import { bodyOf } from "../checked.ts";

const option = z.enum(["A", "B", "C", "D", "E"]).optional();

const report = z.object({
  category: z.string().min(1),
  description: z.string().max(2000).optional(),
  suggestedAnswer: option,
  mode: z.enum(["study", "exam"]),
  selectedOption: option,
  attemptRef: z.string().optional(),
  platform: z.literal("desktop"),
  clientRequestId: z.string().min(1),
});

/** What students say is wrong with a question. The request's own id makes a repeated report one. */
export const questionReports = ({ sessions, store }: Backend) =>
  new Hono().post("/questions/:id/report", async (context) => {
    const { id: owner } = sessions.account(context);
    const given = await bodyOf(context, report);
    const reports = store.collection("question-reports", owner);
    reports.put(given.clientRequestId, { ...given, question: context.req.param("id") });
    return context.json({});
  });
