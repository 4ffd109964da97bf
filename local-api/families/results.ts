import { results as rows } from "#common/api/results.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

export const results = ({ sessions, store }: Backend) =>
  answering(rows, {
    submit({ body, context }) {
      // The legacy pages also send results without an account.
      if (!context.req.header("authorization")) return;
      const { id: owner } = sessions.account(context);
      store.collection("results", owner).put(new Date().toISOString(), body);
    },
  });
