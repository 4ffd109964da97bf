import type { Context } from "hono";
import * as z from "zod";
import type { ZodMiniType } from "zod/mini";
import { httpError } from "./http-error.ts";

/** Returns the validated body of a request. Invalid ones are rejected, so that tests notice them. */
export const bodyOf = async <Schema extends ZodMiniType | z.ZodType>(context: Context, schema: Schema) =>
  checked(await context.req.json().catch(() => undefined), schema);

export const queryOf = <Schema extends ZodMiniType | z.ZodType>(context: Context, schema: Schema) =>
  checked(context.req.query(), schema);

function checked<Schema extends ZodMiniType | z.ZodType>(value: unknown, schema: Schema): z.output<Schema> {
  const { success, data, error } = z.safeParse(schema, value);
  if (!success)
    throw httpError(400, {
      code: "INVALID",
      error: error.issues.map(({ path, message }) => `${path.join(".")}: ${message}`).join("; "),
    });
  return data as z.output<Schema>;
}
