import { spoken } from "../learn/inline-markup.ts";
import { EMPHASIS } from "../rich-text/emphasis.ts";
import { sayFormulas } from "../rich-text/math.ts";
import { withoutDollars } from "./dollar-formulas.ts";

/** Converts a reply for reading aloud: without markup, and with formulas in words. */
export const speakableText = (content: string) =>
  sayFormulas(withoutDollars(content), spoken)
    .replace(/```[\s\S]*?```/g, " ")
    .replace(/\*\*(.*?)\*\*/g, "$1")
    .replace(EMPHASIS, "$1")
    .replace(/#{1,6}\s/g, "")
    .replace(/`(.*?)`/g, "$1")
    .replaceAll("|", " ")
    .replace(/\s+/g, " ")
    .trim();
