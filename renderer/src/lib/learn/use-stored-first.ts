import { useVisitQuery } from "../use-visit-query.ts";

/**
 * Content that is shown as it is stored on this computer, and again when the server has added to it. `load` shows
 * it once or more often, and fails when the server can't be reached. Another `name` loads anew.
 */
export function useStoredFirst<Data>(name: string, load: (show: (data: Data) => void) => Promise<void>) {
  const query = useVisitQuery<Data>([name], async ({ client, queryKey, signal }) => {
    await load((data) => {
      if (!signal.aborted) client.setQueryData<Data>(queryKey, data);
    });
    return client.getQueryData(queryKey) as Data;
  });
  const { data = null, isError, refetch } = query;
  return { data, status: statusOf(data !== null, isError), reload: () => void refetch() };
}

/** "stale": the server can't be reached, and what is stored is shown. */
type Status = "loading" | "ready" | "stale" | "error";

function statusOf(hasData: boolean, hasFailed: boolean): Status {
  if (hasData) return hasFailed ? "stale" : "ready";
  return hasFailed ? "error" : "loading";
}
