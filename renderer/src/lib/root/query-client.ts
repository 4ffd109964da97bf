import { QueryClient } from "@tanstack/react-query";
import { isTimedOut } from "../circle/failures.ts";

export const createQueryClient = () =>
  new QueryClient({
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
