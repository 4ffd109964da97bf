import * as z from "zod";
import { textFaults } from "../text-faults.ts";

/** A text with **bold**, *italic* and \( formulas \). */
export const md = written(markupFaults);

/** A text without markup. */
export const plain = written((text) =>
  /\*|\\\(/.test(text) ? ["is shown as plain text: no markup or formula here"] : markupFaults(text),
);

export const tex = written((source) => textFaults(`\\[${source}\\]`));

function written(faultsIn: (text: string) => string[]) {
  return z.string().superRefine((text, context) => {
    for (const message of faultsIn(text)) context.addIssue({ code: "custom", message });
  });
}

function markupFaults(text: string) {
  const faults = textFaults(text, { markup: false });
  const words = text.replace(/\\\([\s\S]*?\\\)/g, "");
  const [bold, italic] = [words.split("**"), words.replaceAll("**", "").split("*")];
  if (words.includes("\\[")) faults.push("a formula of its own line is a block of kind math");
  if (/\\[a-z]/i.test(words)) faults.push("TeX outside a formula");
  if (bold.length % 2 === 0 || italic.length % 2 === 0)
    faults.push("an asterisk without its partner: for multiplication write × or a formula");
  if (/&[a-z]+;|^#+ |`|\]\(/im.test(words)) faults.push("only **bold**, *italic* and formulas are marked up");
  return faults;
}
