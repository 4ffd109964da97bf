import * as z from "zod/mini";
import { type AnswerOf, type Endpoint, type ParamsOf, pathOf, type SentIn } from "#common/api/endpoint.ts";
import { ApiError, type RequestOptions, request, UNCHANGED } from "./client.ts";

/**
 * Calls an address of `common/api`. Resolves to the checked answer, or fails with an `ApiError` whose message
 * can be shown as it is.
 */
export async function call<Row extends Endpoint>(row: Row, ...[sent]: Sent<Row>): Promise<AnswerOf<Row>> {
  const { data } = await ask(row, sent);
  return answerIn(data, row.answer) as AnswerOf<Row>;
}

/**
 * For rows whose body says whether it worked, whatever the status: `call(row, …).catch(answerOfRefusal(row))`
 * fails only when no such answer came.
 */
export const answerOfRefusal =
  <Row extends Endpoint>(row: Row) =>
  (failure: unknown): AnswerOf<Row> => {
    if (!(failure instanceof ApiError) || failure.isNetworkError) throw failure;
    return answerIn(failure.data, row.answer) as AnswerOf<Row>;
  };

/**
 * For what this computer keeps a copy of, `known` being the version that came with it. Null when the server
 * has no other one, so that a student who pays for each megabyte gets nothing twice.
 */
export async function callForNews<Row extends Endpoint>(
  known: string | undefined,
  row: Row,
  ...[sent]: Sent<Row>
): Promise<{ answer: AnswerOf<Row>; version?: string } | null> {
  const { status, data, version } = await ask(row, sent, known ? { "If-None-Match": known } : {});
  return status === UNCHANGED ? null : { answer: answerIn(data, row.answer) as AnswerOf<Row>, version };
}

function ask(row: Endpoint, sent: Anything & CallOptions = {}, headers: Record<string, string> = {}) {
  const { params, query, body, ...options } = sent;
  return request(row.method, pathOf(row, params, query), body, {
    headers,
    skipAuthRedirect: row.quiet,
    isLarge: row.isLarge,
    ...options,
    as: row.answer === "blob" ? "blob" : undefined,
  });
}

interface Anything {
  params?: Record<string, string>;
  query?: Record<string, unknown>;
  body?: unknown;
}

type CallOptions = Pick<RequestOptions, "signal" | "token" | "isAnonymous">;

/** What a row doesn't ask for can't be sent, and what it asks for can't be forgotten. */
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

/** Even a body without a single field must be sent: a request without one is refused. */
type Body<Value> = undefined extends Value ? { body?: Value } : { body: Value };

function answerIn(data: unknown, expected: Endpoint["answer"]) {
  if (!expected) return undefined;
  if (expected === "blob") return data;
  // An empty answer is a success in which every field is missing.
  const answer = z.safeParse(expected, data || {});
  // Whatever sent this, it can't be what the server was asked for. So there is no answer, but what came instead.
  if (!answer.success) throw new ApiError(0, data, UNREADABLE);
  return answer.data;
}

const UNREADABLE = "Vazuzevu's answer could not be read. Please try again in a moment.";
