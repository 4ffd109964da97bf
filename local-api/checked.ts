import type { Context } from "hono";
import * as z from "zod";
import type { ZodMiniType } from "zod/mini";
import { refusal } from "./refusal.ts";

/** The body of a request. One that the application should never send is refused, so that tests notice. */
export const bodyOf = async <Schema extends ZodMiniType | z.ZodType>(context: Context, schema: Schema) =>
  checked(await context.req.json().catch(() => undefined), schema);

export const queryOf = <Schema extends ZodMiniType | z.ZodType>(context: Context, schema: Schema) =>
  checked(context.req.query(), schema);

function checked<Schema extends ZodMiniType | z.ZodType>(value: unknown, schema: Schema): z.output<Schema> {
  const { success, data, error } = z.safeParse(schema, value);
  if (!success)
    throw refusal(400, {
      code: "INVALID",
      error: error.issues.map(({ path, message }) => `${path.join(".")}: ${message}`).join("; "),
    });
  return data as z.output<Schema>;
}
