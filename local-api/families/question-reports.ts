import { questionReports as endpoints } from "#common/api/question-reports.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

export const questionReports = ({ sessions, store }: Backend) =>
  routesFor(endpoints, {
    send({ params, body, context }) {
      const { id: owner } = sessions.account(context);
      const reports = store.collection("question-reports", owner);
      reports.put(body.clientRequestId, { ...body, question: params.id });
    },
  });
