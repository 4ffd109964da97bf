import { REQUEST_TIMEOUT_MS } from "./server.ts";

/**
 * Aborts a request if no data arrives for too long, or if `caller` aborts it. A slow download may take any time in total.
 */
export function idleTimeout(firstDataMs = REQUEST_TIMEOUT_MS, caller?: AbortSignal) {
  const limit = new AbortController();
  const abort = () => limit.abort();
  let timer = setTimeout(abort, firstDataMs);
  // Older browsers have no `AbortSignal.any`.
  caller?.addEventListener("abort", abort);
  if (caller?.aborted) abort();
  return {
    signal: limit.signal,
    onData() {
      clearTimeout(timer);
      timer = setTimeout(abort, REQUEST_TIMEOUT_MS);
    },
    end() {
      clearTimeout(timer);
      caller?.removeEventListener("abort", abort);
    },
  };
}
