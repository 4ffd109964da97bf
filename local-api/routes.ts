import { type Context, Hono } from "hono";
import { etag } from "hono/etag";
import type * as z from "zod/mini";
import type { confirmation, Endpoint, ParamsOf, ReceivedIn } from "#common/api/endpoint.ts";
import { bodyOf, queryOf } from "./checked.ts";

interface Request<Row extends Endpoint> {
  params: ParamsOf<Row>;
  query: ReceivedIn<Row, "query">;
  body: ReceivedIn<Row, "body">;
  context: Context;
}

/** A handler's result: JSON, or a `Response` for binary data, headers or another status. Confirmations need none. */
type Answer<Row extends Endpoint> = Row extends { response: infer Given }
  ? typeof confirmation extends Given
    ? unknown
    : Response | (Given extends z.ZodMiniType ? z.input<Given> : Blob)
  : unknown;

type Handlers<Rows> = {
  [Name in keyof Rows]: Rows[Name] extends Endpoint
    ? (request: Request<Rows[Name]>) => Answer<Rows[Name]> | Promise<Answer<Rows[Name]>>
    : never;
};

/** Registers a handler for each endpoint of a table. If two paths match, the first one is used. */
export function routesFor<Rows extends Record<string, Endpoint>>(endpoints: Rows, handlers: Handlers<Rows>) {
  const family = new Hono();
  for (const [name, row] of Object.entries(endpoints)) {
    const handle = handlers[name] as (request: unknown) => unknown;
    family.on(row.method, row.path, etag(), async (context) => {
      const query = row.query && queryOf(context, row.query);
      const body = row.body && (await bodyOf(context, row.body));
      const answer = await handle({ params: context.req.param(), query, body, context });
      if (answer instanceof Response) return answer;
      return answer instanceof Blob ? new Response(answer) : context.json(answer ?? {});
    });
  }
  return family;
}
