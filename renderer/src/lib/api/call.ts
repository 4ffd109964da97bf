import * as z from "zod/mini";
import { type Endpoint, type ParamsOf, pathOf, type ResponseOf, type SentIn } from "#common/api/endpoint.ts";
import { ApiError, type RequestOptions, request, UNCHANGED } from "./client.ts";

/** Calls an endpoint of `common/api`. Resolves to the validated response, or rejects with an `ApiError` for the student. */
export async function call<Row extends Endpoint>(row: Row, ...[sent]: Sent<Row>): Promise<ResponseOf<Row>> {
  const { data } = await ask(row, sent);
  return parseResponse(data, row.response) as ResponseOf<Row>;
}

/**
 * For endpoints whose error responses have the same form as successful ones:
 * `call(row, …).catch(errorResponse(row))` only rejects if the response has another form.
 */
export const errorResponse =
  <Row extends Endpoint>(row: Row) =>
  (failure: unknown): ResponseOf<Row> => {
    if (!(failure instanceof ApiError) || failure.isNetworkError) throw failure;
    return parseResponse(failure.data, row.response) as ResponseOf<Row>;
  };

/**
 * For data that is cached on this computer: sends the cached version, and resolves to null if it is still current. This
 * saves the student's data volume.
 */
export async function callForNews<Row extends Endpoint>(
  known: string | undefined,
  row: Row,
  ...[sent]: Sent<Row>
): Promise<{ answer: ResponseOf<Row>; version?: string } | null> {
  const { status, data, version } = await ask(row, sent, known ? { "If-None-Match": known } : {});
  return status === UNCHANGED
    ? null
    : { answer: parseResponse(data, row.response) as ResponseOf<Row>, version };
}

function ask(row: Endpoint, sent: Anything & CallOptions = {}, headers: Record<string, string> = {}) {
  const { params, query, body, ...options } = sent;
  return request(row.method, pathOf(row, params, query), body, {
    headers,
    skipAuthRedirect: row.quiet,
    isLarge: row.isLarge,
    ...options,
    as: row.response === "blob" ? "blob" : undefined,
  });
}

interface Anything {
  params?: Record<string, string>;
  query?: Record<string, unknown>;
  body?: unknown;
}

type CallOptions = Pick<RequestOptions, "signal" | "token" | "isAnonymous">;

/** The arguments of a call: required if the endpoint needs any, and without unknown fields. */
type Sent<Row extends Endpoint> =
  Needed<Row> extends infer Needs
    ? object extends Needs
      ? [sent?: Needs & CallOptions]
      : [sent: Needs & CallOptions]
    : never;

type Needed<Row extends Endpoint> = Part<"params", ParamsOf<Row>> &
  Part<"query", SentIn<Row, "query">> &
  Body<SentIn<Row, "body">>;

type Part<Name extends string, Value> = [Value] extends [undefined]
  ? { [name in Name]?: undefined }
  : object extends Value
    ? { [name in Name]?: Value }
    : { [name in Name]: Value };

/** A body is required even if all its fields are optional, as the server rejects requests without one. */
type Body<Value> = undefined extends Value ? { body?: Value } : { body: Value };

function parseResponse(data: unknown, expected: Endpoint["response"]) {
  if (!expected) return undefined;
  if (expected === "blob") return data;
  // An empty response counts as an object without fields.
  const response = z.safeParse(expected, data || {});
  // Probably not from the server, so it is handled like a missing response (status 0).
  if (!response.success) throw new ApiError(0, data, UNREADABLE);
  return response.data;
}

export const UNREADABLE = "Vazuzevu's answer could not be read. Please try again in a moment.";
