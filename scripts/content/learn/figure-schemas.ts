import * as z from "zod";
import type { Figure } from "#common/learn/figures.ts";
import { md, plain } from "./text-schemas.ts";

const value = z.union([z.number(), z.string()]);
const ink = z.enum(["ink", "muted", "primary", "accent", "good", "bad", "soft", "surface"]).optional();
const flag = z.boolean().optional();
const range = z
  .tuple([z.number(), z.number()])
  .refine(([min, max]) => min < max, "the smaller number comes first");

const param = z
  .strictObject({
    id: z.string().regex(/^[A-Za-z_]\w*$/, "must be a variable's name"),
    label: plain,
    min: z.number(),
    max: z.number(),
    step: z.number().positive(),
    initial: z.number(),
  })
  .refine(
    ({ min, max, initial }) => min < max && initial >= min && initial <= max,
    "begins outside its range",
  )
  .refine(({ min, step, initial }) => isWhole((initial - min) / step), "begins between two of its steps");

const movable = { params: z.array(param).min(1).optional(), readout: z.string().min(1).optional() };

const graph = z.strictObject({
  type: z.literal("graph"),
  ...movable,
  x: range,
  y: range,
  xLabel: plain.optional(),
  yLabel: plain.optional(),
  curves: z.array(
    z.strictObject({
      expr: value,
      from: z.number().optional(),
      to: z.number().optional(),
      ink,
      dashed: flag,
    }),
  ),
  points: z.array(z.strictObject({ x: value, y: value, label: plain.optional(), ink })).optional(),
});

const numberLine = z
  .strictObject({
    type: z.literal("numberline"),
    ...movable,
    min: z.number(),
    max: z.number(),
    step: z.number().positive(),
    ranges: z
      .array(z.strictObject({ from: z.number(), to: z.number(), fromOpen: flag, toOpen: flag, ink }))
      .optional(),
    points: z.array(z.strictObject({ x: z.number(), open: flag, label: plain.optional(), ink })).optional(),
  })
  .refine(({ min, max }) => min < max, "the smaller end comes first")
  .refine(
    ({ min, max, step }) => (max - min) / step <= 14,
    "the numbers of so many ticks run into each other",
  );

const stroke = { ink, dashed: flag };
const outline = { ...stroke, sw: z.number().optional(), fill: ink };

const shape = z.discriminatedUnion("s", [
  z.strictObject({
    s: z.literal("line"),
    ...stroke,
    x1: value,
    y1: value,
    x2: value,
    y2: value,
    w: z.number().optional(),
    arrow: flag,
  }),
  z.strictObject({ s: z.literal("circle"), ...outline, x: value, y: value, r: value }),
  z.strictObject({
    s: z.literal("rect"),
    ...outline,
    x: value,
    y: value,
    w: value,
    h: value,
    r: z.number().optional(),
  }),
  z.strictObject({
    s: z.literal("path"),
    ...outline,
    d: z.string().regex(/^\s*M[\d\s.,MLHVCSQTAZmlhvcsqtaz-]+$/, "is no path"),
  }),
  z.strictObject({
    s: z.literal("text"),
    ink,
    x: value,
    y: value,
    t: plain,
    size: z.number().optional(),
    bold: flag,
    anchor: z.enum(["start", "middle", "end"]).optional(),
  }),
]);

const drawing = z.strictObject({
  type: z.literal("drawing"),
  ...movable,
  w: z.number(),
  h: z.number(),
  shapes: z.array(shape).min(1),
  labels: z
    .array(z.strictObject({ id: z.string(), x: z.number(), y: z.number(), title: plain, md: md }))
    .min(1)
    .optional(),
});

const flow = z
  .strictObject({
    type: z.literal("flow"),
    direction: z.enum(["right", "down"]).optional(),
    nodes: z.array(z.strictObject({ id: z.string(), title: plain, md: md.optional(), ink })).min(2),
    links: z.array(z.strictObject({ from: z.string(), to: z.string(), label: plain.optional() })),
  })
  .refine(({ nodes, links }) => {
    const place = (wanted: string) => nodes.findIndex(({ id }) => id === wanted);
    return links.every(({ from, to }) => place(from) >= 0 && place(to) === place(from) + 1);
  }, "only neighbouring boxes are joined");

export const figure: z.ZodType<Figure> = z.discriminatedUnion("type", [graph, numberLine, drawing, flow]);

const isWhole = (number: number) => Math.abs(number - Math.round(number)) < 1e-6;
