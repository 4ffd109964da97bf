import { results as endpoints } from "#common/api/results.ts";
import type { Backend } from "../backend.ts";
import { routesFor } from "../routes.ts";

export const results = ({ sessions, store }: Backend) =>
  routesFor(endpoints, {
    submit({ body, context }) {
      // The legacy pages also send results without an account.
      if (!context.req.header("authorization")) return;
      const { id: owner } = sessions.account(context);
      store.collection("results", owner).put(new Date().toISOString(), body);
    },
  });
