import * as z from "zod/mini";
import type { AnswerOf, Endpoint, ParamsOf, SentIn } from "#common/api/endpoint.ts";
import { ApiError, request } from "./client.ts";

/**
 * Calls an address of `common/api`. Resolves to the checked answer, or fails with an `ApiError` whose message
 * can be shown as it is.
 */
export async function call<Row extends Endpoint>(row: Row, ...[sent]: Sent<Row>): Promise<AnswerOf<Row>> {
  const { params, query, body, signal } = (sent ?? {}) as Partial<Record<string, unknown>> & Stoppable;
  const { data } = await request(row.method, pathOf(row.path, params as Values, query as Values), body, {
    skipAuthRedirect: row.quiet,
    signal,
    as: row.answer === "blob" ? "blob" : "text",
  });
  return answerIn(data, row.answer) as AnswerOf<Row>;
}

interface Stoppable {
  signal?: AbortSignal;
}

/** What a row doesn't ask for can't be sent, and what it asks for can't be forgotten. */
type Sent<Row extends Endpoint> =
  Needed<Row> extends infer Needs
    ? object extends Needs
      ? [sent?: Needs & Stoppable]
      : [sent: Needs & Stoppable]
    : never;

type Needed<Row extends Endpoint> = Part<"params", ParamsOf<Row>> &
  Part<"query", SentIn<Row, "query">> &
  Part<"body", SentIn<Row, "body">>;

type Part<Name extends string, Value> = [Value] extends [undefined]
  ? { [name in Name]?: undefined }
  : object extends Value
    ? { [name in Name]?: Value }
    : { [name in Name]: Value };

type Values = Record<string, unknown> | undefined;

function pathOf(path: string, params: Values = {}, query: Values = {}) {
  const filled = path.replace(/:(\w+)/g, (_, name) => encodeURIComponent(String(params[name])));
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null);
  const search = new URLSearchParams(given.map(([name, value]) => [name, String(value)]));
  return search.size > 0 ? `${filled}?${search}` : filled;
}

function answerIn(data: unknown, expected: Endpoint["answer"]) {
  if (!expected) return undefined;
  if (expected === "blob") return data;
  const answer = z.safeParse(expected, data);
  // As if nothing had come: whatever sent this, it can't be what the server was asked for.
  if (!answer.success) throw new ApiError(0, null, UNREADABLE);
  return answer.data;
}

const UNREADABLE = "Vazuzevu's answer could not be read. Please try again in a moment.";
