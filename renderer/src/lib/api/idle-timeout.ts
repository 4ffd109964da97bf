import { REQUEST_TIMEOUT_MS } from "./server.ts";

/** Ends a request that hears nothing for too long. Its answer may take as long as a slow line needs. */
export function idleTimeout(firstDataMs = REQUEST_TIMEOUT_MS) {
  const limit = new AbortController();
  const abort = () => limit.abort();
  let timer = setTimeout(abort, firstDataMs);
  return {
    signal: limit.signal,
    onData() {
      clearTimeout(timer);
      timer = setTimeout(abort, REQUEST_TIMEOUT_MS);
    },
    end: () => clearTimeout(timer),
  };
}
