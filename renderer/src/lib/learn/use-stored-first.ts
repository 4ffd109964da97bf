import { useVisitQuery } from "../use-visit-query.ts";

/**
 * Shows stored data first, and again after an update from the server. `load` may call `show` several times, and
 * throws if the server can't be reached. A new `name` starts a new load.
 */
export function useStoredFirst<Data>(name: string, load: (show: (data: Data) => void) => Promise<void>) {
  const query = useVisitQuery<Data | null>([name], async ({ client, queryKey, signal }) => {
    await load((data) => {
      if (!signal.aborted) client.setQueryData<Data>(queryKey, data);
    });
    return client.getQueryData<Data>(queryKey) ?? null;
  });
  const { data = null, isError, refetch } = query;
  return { data, status: statusOf(data !== null, isError), reload: () => void refetch() };
}

/** "stale": the server can't be reached, so the stored data is shown. */
type Status = "loading" | "ready" | "stale" | "error";

function statusOf(hasData: boolean, hasFailed: boolean): Status {
  if (hasData) return hasFailed ? "stale" : "ready";
  return hasFailed ? "error" : "loading";
}
