import { existsSync } from "node:fs";
import * as z from "zod";
import { id, options, text } from "./lesson-schema.ts";

const icon = id.refine(
  (name) => existsSync(`node_modules/lucide-react/dist/esm/icons/${name}.mjs`),
  "there is no such icon",
);
const colour = z.string().regex(/^#[0-9A-F]{6}$/, "must be a colour such as #0F6B64");

export const modulesSchema = z.record(
  text,
  z.array(
    z
      .strictObject({
        id,
        title: text,
        description: text,
        icon,
        color: colour,
        bg: colour,
        level: z.enum(["SS1", "SS2", "SS3"]).optional(),
        lessons: z.array(
          z.strictObject({
            id,
            title: text,
            minutes: z.number().int(),
            skillIds: z.array(z.string()).min(1),
          }),
        ),
      })
      .refine(({ color, bg }) => contrastOf(color, bg) >= 4.5, "the icon is hard to see on its ground"),
  ),
);

const cell = z.union([z.number(), z.string()]);

const step = z.strictObject({
  id,
  type: z.enum(["intro", "apparatus", "procedure", "reading", "data-table", "mcq", "summary"]),
  title: text,
  body: text.optional(),
  apparatus: z.array(z.strictObject({ id, name: text, icon, essential: z.boolean() })).optional(),
  procedure: z.array(z.strictObject({ id, text })).optional(),
  reading: z
    .strictObject({
      instrument: text,
      instructions: text,
      unit: text,
      min: z.number(),
      max: z.number(),
      step: z.number(),
      target: z.number(),
      tolerance: z.number(),
      resultLabel: text,
      onTargetNote: text,
    })
    .refine(({ min, max, target }) => target > min && target < max, "the target can't be reached")
    .optional(),
  dataTable: z
    .strictObject({
      columns: z.array(
        z.strictObject({ key: text, label: text, unit: text.optional(), editable: z.boolean().optional() }),
      ),
      rows: z.array(
        z.strictObject({ label: text, values: z.record(text, cell), expected: z.record(text, z.number()) }),
      ),
      derivedColumn: z
        .strictObject({
          key: text,
          formula: z.strictObject({
            op: text,
            args: z.array(cell),
            clampMin: z.number().optional(),
            round: z.number().optional(),
          }),
        })
        .optional(),
      tolerance: z.number(),
    })
    .refine(
      ({ columns, rows }) =>
        rows.every(({ values, expected }) =>
          [...Object.keys(values), ...Object.keys(expected)].every((key) =>
            columns.some((column) => column.key === key),
          ),
        ),
      "a row has a value for no column",
    )
    .optional(),
  mcq: z.strictObject({ question: text, options, explanation: text }).optional(),
});

export const practicalsSchema = z.array(
  z.strictObject({
    id,
    subject: text,
    title: text,
    topic: text,
    examBodies: z.array(z.enum(["WAEC", "NECO", "JAMB"])).min(1),
    durationMins: z.number().int(),
    objective: text,
    steps: z.array(step).min(1),
  }),
);

export type SimulatedPractical = z.infer<typeof practicalsSchema>[number];

export const explainerSchema = z.strictObject({
  id,
  subject: text,
  title: text,
  beats: z.array(
    z.strictObject({
      say: text,
      expression: z.enum(["wave", "happy", "thinking", "point", "read", "celebrate"]),
      clearCanvas: z.boolean(),
      canvas: z.array(
        z.strictObject({
          type: z.enum(["text", "bullet", "callout", "equation"]),
          value: text,
          emphasis: z.boolean(),
        }),
      ),
      advance: z.enum(["auto", "tap"]),
    }),
  ),
});

export const sumsSchema = z.record(z.string(), z.array(z.coerce.string()));

function contrastOf(one: string, other: string) {
  const [dark = 0, light = 0] = [brightnessOf(one), brightnessOf(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

function brightnessOf(colour: string) {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5]
    .map((at) => Number.parseInt(colour.slice(at, at + 2), 16) / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}
