import { HTTPException } from "hono/http-exception";
import type { ContentfulStatusCode } from "hono/utils/http-status";

interface Failure {
  code?: string;
  /** A message for the student. */
  error?: string;
  retryAfterSeconds?: number;
  email?: string;
}

/** Creates an exception that ends the request with this status and error body. */
export const httpError = (status: ContentfulStatusCode, failure: Failure = {}) =>
  new HTTPException(status, { res: Response.json(failure, { status }) });
