import { focusManager, QueryClient } from "@tanstack/react-query";

// A window of the desktop comes and goes behind others without ever being hidden.
focusManager.setEventListener((onFocus) => {
  const listener = () => onFocus();
  window.addEventListener("focus", listener);
  return () => window.removeEventListener("focus", listener);
});

export const createQueryClient = () =>
  new QueryClient({
    defaultOptions: {
      // "always": most answers come from this computer, and without a connection they come all the same.
      queries: { staleTime: 30_000, retry: 1, refetchOnWindowFocus: false, networkMode: "always" },
      mutations: { retry: 0, networkMode: "always" },
    },
  });
