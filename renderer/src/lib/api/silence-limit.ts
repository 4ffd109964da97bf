import { REQUEST_TIMEOUT_MS } from "./server.ts";

/** Ends a request that hears nothing for too long. Its answer may take as long as a slow line needs. */
export function silenceLimit(firstWordMs = REQUEST_TIMEOUT_MS) {
  const limit = new AbortController();
  const abort = () => limit.abort();
  let timer = setTimeout(abort, firstWordMs);
  return {
    signal: limit.signal,
    onWord() {
      clearTimeout(timer);
      timer = setTimeout(abort, REQUEST_TIMEOUT_MS);
    },
    end: () => clearTimeout(timer),
  };
}
