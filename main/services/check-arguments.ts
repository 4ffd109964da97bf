import * as z from "zod";

type CheckedArguments =
  { success: true; values: unknown[] } | { success: false; issues: { path: string; message: string }[] };

/** Checks what a page passed, position by position. Fields that a record does not name are dropped. */
export function checkArguments(positions: readonly z.ZodType[], args: unknown): CheckedArguments {
  // The validator accepts a shorter list if the missing arguments are optional, but the bridge always sends all.
  const given = Array.isArray(args) ? args.length : "no list";
  if (given !== positions.length) {
    return refused([{ path: [], message: `Expected ${positions.length} arguments, received ${given}` }]);
  }
  const checked = z.tuple(positions as [z.ZodType]).safeParse(args);
  return checked.success ? { success: true, values: checked.data } : refused(checked.error.issues);
}

const refused = (issues: { path: PropertyKey[]; message: string }[]): CheckedArguments => ({
  success: false,
  issues: issues.map(({ path, message }) => ({
    path: path.join("."),
    message: message.replace("Invalid input: expected", "Expected"),
  })),
});
