import katex from "katex";

interface TextOptions {
  /** False for options, titles and fronts of cards: they are shown as plain text, so tags would be visible. */
  markup?: boolean;
  atLeast?: number;
}

const FORMULA = /\\\(([\s\S]*?)\\\)|\\\[([\s\S]*?)\\\]/g;
const ALLOWED_TAG = /^(u|em|strong|sub|sup|br|table|thead|tbody|tr|th|td|p|ul|ol|li)$/;

/** Finds invalid formulas and markup that the application can't show. */
export function textFaults(text: string, { markup = true, atLeast = 1 }: TextOptions = {}) {
  const faults = [...text.matchAll(FORMULA)].flatMap(([, inline, display]) =>
    formulaFaults(inline ?? display ?? ""),
  );
  const rest = text.replace(FORMULA, "");
  if (text.trim().length < atLeast) faults.push("text missing or too short");
  if (/\\\(|\\\)|\\\[|\\\]|\$\$/.test(rest)) faults.push("a formula's delimiters don't match");
  if (/\\(frac|sqrt|times|circ|pi|theta)\b/.test(rest)) faults.push("TeX outside a formula");
  for (const [tag, name = ""] of rest.matchAll(/<\/?([^\s>/]*)[^>]*>?/g)) {
    if (!markup && /^[a-z]/i.test(name)) faults.push(`markup is not allowed here: ${tag}`);
    if (markup && !ALLOWED_TAG.test(name))
      faults.push(`"${tag.slice(0, 20)}": write &lt; for less than, or use an allowed tag`);
  }
  return faults;
}

function formulaFaults(source: string) {
  try {
    katex.renderToString(source, { throwOnError: true, strict: "error" });
    return [];
  } catch (error) {
    return [`formula ${source}: ${(error as Error).message.split("\n")[0]}`];
  }
}
