import { el } from "../../core/element.ts";

/** Draws a picture with the lozenges of an answer sheet. Each word is a row: "#" is shaded, "o" is yellow. */
export function answerSheet(picture: string) {
  const rows = picture.trim().split(/\s+/);
  const across = rows[0]?.length ?? 0;
  const letters = across === 5 ? "ABCDE" : "ABCD";
  const lozenges = [...rows.join("")].map((mark, place) =>
    el("i", { className: SHADES[mark] ?? "" }, letters[(place % across) % letters.length]),
  );
  return el(
    "div",
    { className: "shaded", ariaHidden: "true", style: { "--across": String(across) } },
    lozenges,
  );
}

const SHADES: Record<string, string> = { "#": "pencil", o: "lamp" };
