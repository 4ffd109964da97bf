import { REQUEST_TIMEOUT_MS } from "./server.ts";

/** Aborts a request if no data arrives for too long. A slow download may take any time in total. */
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
