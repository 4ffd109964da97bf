import { questionReports as rows } from "#common/api/question-reports.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

export const questionReports = ({ sessions, store }: Backend) =>
  answering(rows, {
    send({ params, body, context }) {
      const { id: owner } = sessions.account(context);
      const reports = store.collection("question-reports", owner);
      reports.put(body.clientRequestId, { ...body, question: params.id });
    },
  });
