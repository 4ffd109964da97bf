import { expect, test } from "vitest";
import { el } from "./element.ts";
import { richText } from "./rich-text.ts";

const WRITTEN = '<b>6 Ω</b><img src="x" onerror="steal()"><script>steal()</script>';

test("strings are shown as text, and markup only without its scripts", () => {
  const plain = el("p", { className: "note" }, WRITTEN, null, ["a", 1]);
  expect(plain.textContent).toBe(`${WRITTEN}a1`);
  expect(plain.children).toHaveLength(0);
  expect(richText("p", WRITTEN).innerHTML).toBe('<b>6&nbsp;Ω</b><img src="x">');
});
