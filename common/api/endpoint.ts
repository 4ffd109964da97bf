import * as z from "zod/mini";

type Schema = z.ZodMiniType;

/** What a row says beside its method and path. Whatever isn't named is neither sent nor read. */
interface Terms {
  /** For what screens ask by themselves: whatever the answer, the student stays signed in. */
  quiet?: true;
  /** For files, which take minutes on a slow line. */
  isLarge?: true;
  query?: Schema;
  body?: Schema;
  /** "blob" for images and sound. */
  answer?: Schema | "blob";
}

export interface Endpoint extends Terms {
  method: "GET" | "POST" | "PUT" | "DELETE";
  /** Below the API's own address. A name after a colon stands for a value: "/support/tickets/:id". */
  path: `/${string}`;
}

/*
 * One address of the server for each row: pages call it, the local API answers it. Servers are older and
 * newer than the application, so answers are read loosely: what may be missing is optional or has a value to
 * stand in for it, and fields that nobody here knows do no harm. `z.object` leaves them out; `z.looseObject`
 * keeps them, for records that are stored or sent back whole.
 */
export const get = endpoint("GET");
export const post = endpoint("POST");
export const put = endpoint("PUT");
export const del = endpoint("DELETE");

function endpoint<Method extends Endpoint["method"]>(method: Method) {
  // biome-ignore lint/complexity/noBannedTypes: a row that says no more has no terms at all.
  return <const Path extends Endpoint["path"], const Given extends Terms = {}>(path: Path, terms?: Given) =>
    ({ method, path, ...terms }) as { method: Method; path: Path } & Given;
}

/** The body of a request that has nothing to say beside its path: the server refuses one without a body. */
export const emptyBody = z.object({});

/** A server's own name for a thing: only ever compared and sent back. */
export const opaqueId = z.union([z.string(), z.number()]);

/** For a field that may be missing. Whatever isn't what it should be counts as missing too. */
export function maybe<Value extends Schema>(value: Value): z.ZodMiniOptional<Value>;
export function maybe<Value extends Schema>(
  value: Value,
  otherwise: z.output<Value>,
): z.ZodMiniDefault<Value>;
export function maybe(value: Schema, otherwise?: unknown): unknown {
  // In place of `z.catch`, which brings ten kilobytes along.
  return z.transform((given) => {
    const { success, data } = z.safeParse(value, given);
    return success ? data : otherwise;
  });
}

/** Reads a missing list as an empty one, and leaves out the entries that aren't what they should be. */
export function list<Item extends Schema>(item: Item) {
  const read: Schema = z.transform((given) =>
    (Array.isArray(given) ? given : []).flatMap((entry) => {
      const { success, data } = z.safeParse(item, entry);
      return success ? [data] : [];
    }),
  );
  return read as z.ZodMiniDefault<z.ZodMiniArray<Item>>;
}

/** For the families whose answers come as `{"data": …}`: pages get what is inside. */
export function inData<Content extends Schema>(content: Content) {
  const read: Schema = z.pipe(
    z.object({ data: content }) as Schema,
    z.transform((given) => (given as { data: unknown }).data),
  );
  return read as z.ZodMiniType<z.output<Content>, { data: z.input<Content> }>;
}

/** For a list in a query, where it stands as one text: the application sends a list, the server gets one. */
export const separatedByCommas = () => {
  const read: Schema = z.pipe(
    z.string(),
    z.transform((text) => text.split(",").filter(Boolean)),
  );
  return read as z.ZodMiniType<string[], string[]>;
};

/** Where a row leads with these values, below the API's address. */
export function pathOf(
  { path }: Endpoint,
  params: Record<string, string> = {},
  query: Record<string, unknown> = {},
) {
  const filled = path.replace(/:(\w+)/g, (_, name) => encodeURIComponent(params[name] ?? ""));
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null);
  const search = new URLSearchParams(given.map(([name, value]): [string, string] => [name, String(value)]));
  // A "+" for a blank is for forms alone; the server's search looks for the plus itself.
  return search.size > 0 ? `${filled}?${String(search).replaceAll("+", "%20")}` : filled;
}

type NameIn<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | NameIn<`/${Rest}`>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;

/** The values that a path has places for. */
export type ParamsOf<Row extends Endpoint> = Record<NameIn<Row["path"]>, string>;

/** What a row asks for under one of its names, as the application writes it down. */
export type SentIn<Row extends Endpoint, Part extends "query" | "body"> =
  Row extends Record<Part, infer Given extends Schema> ? z.input<Given> : undefined;

/** The same as the server reads it. */
export type ReceivedIn<Row extends Endpoint, Part extends "query" | "body"> =
  Row extends Record<Part, infer Given extends Schema> ? z.output<Given> : undefined;

/** What the application reads out of an answer. */
export type AnswerOf<Row extends Endpoint> = Row extends { answer: infer Given }
  ? Given extends Schema
    ? z.output<Given>
    : Blob
  : undefined;
