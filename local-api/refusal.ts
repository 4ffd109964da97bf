import { HTTPException } from "hono/http-exception";
import type { ContentfulStatusCode } from "hono/utils/http-status";

interface Failure {
  code?: string;
  /** A sentence for the student. */
  error?: string;
  retryAfterSeconds?: number;
  email?: string;
}

/** `throw refusal(…)` answers the request with the status and the body that the application reads. */
export const refusal = (status: ContentfulStatusCode, failure: Failure = {}) =>
  new HTTPException(status, { res: Response.json(failure, { status }) });
