import { isRecord } from "#common/is-record.ts";
import { ApiError } from "~/lib/api/client.ts";

/**
 * Ignores the failure of one document's download if the server has withdrawn the document or sends a damaged one.
 * After any other failure, the next downloads would most likely fail, too.
 */
export function skipMissing(failure: unknown) {
  const isMissing =
    failure instanceof ApiError &&
    (failure.status === 404 || (failure.status === 0 && isRecord(failure.data)));
  if (!isMissing) throw failure;
}
