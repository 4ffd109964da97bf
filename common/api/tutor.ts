import * as z from "zod/mini";
import { list, maybe, post } from "./endpoint.ts";

export type BoardItem = z.output<typeof boardItem>;
export type BeatCheck = z.output<typeof check>;
export type ExplainerBeat = z.output<typeof explainerBeat>;
export type ChatRequest = z.input<typeof tutor.chat.body>;
export type TeachingMode = z.output<typeof mode>;

const text = maybe(z.string(), "");

const boardItem = z.object({
  /** "equation", "bullet", "callout" or "image"; anything else is a text. */
  type: text,
  /** In the inline markup of the learning content. */
  value: text,
  emphasis: maybe(z.boolean(), false),
});

const check = z.object({
  question: z.string(),
  options: z.array(z.string()),
  /** Index of the right option. */
  answer: z.number(),
  explain: text,
});

/** One step of a spoken explanation, with what appears on the board. */
export const explainerBeat = z.object({
  say: text,
  /** The presenter's pose. */
  expression: text,
  /** The board is wiped before this beat. */
  clearCanvas: maybe(z.boolean(), false),
  canvas: list(boardItem),
  /** "tap" waits for the student. */
  advance: text,
  /** Duration of a beat without words. */
  ms: maybe(z.number()),
  check: maybe(check),
});

const mode = z.enum(["teach", "simpler", "example", "deeper"]);

export const tutor = {
  chat: post("/ai/chat", {
    quiet: true,
    body: z.object({
      message: z.string(),
      subject: z.nullable(z.string()),
      /** Earlier messages, oldest first. */
      history: z.array(z.object({ role: z.string(), content: z.string() })),
      /** The whole data URL of a photo. */
      imageBase64: z.optional(z.string()),
    }),
    /** In markdown with TeX. */
    response: z.object({ reply: text }),
  }),
  explainer: post("/ai/explainer", {
    quiet: true,
    body: z.object({
      subject: z.string(),
      topic: z.string(),
      subtopic: z.optional(z.string()),
      mode,
      /** Summary of the previous explanation, so that the next one differs. */
      priorSummary: z.optional(z.string()),
    }),
    response: z.object({ explainer: z.object({ title: text, beats: z.array(explainerBeat) }) }),
  }),
};
