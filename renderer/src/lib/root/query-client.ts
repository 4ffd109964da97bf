import { QueryClient } from "@tanstack/react-query";
import { isTimedOut } from "../circle/failures.ts";
import { events } from "../events.ts";

/** Queries that are computed from the student's answers. */
const FROM_ANSWERS = ["home", "prep-score", "syllabus-coverage"];

export function createQueryClient() {
  const client = new QueryClient({
    defaultOptions: {
      queries: {
        staleTime: 30_000,
        // After a timeout, the student would have to wait for another one.
        retry: (failures, failure) => failures === 0 && ![failure, failure.cause].some(isTimedOut),
        refetchOnWindowFocus: false,
        // Most queries read from this computer and work offline.
        networkMode: "always",
      },
      mutations: { retry: 0, networkMode: "always" },
    },
  });
  events.answersRecorded.on(() => {
    for (const name of FROM_ANSWERS) void client.invalidateQueries({ queryKey: [name] });
  });
  return client;
}
