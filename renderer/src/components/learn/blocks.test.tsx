import { fireEvent, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import type { ContentBlock } from "#common/learn/blocks.ts";
import type { Figure } from "#common/learn/figures.ts";
import { Blocks } from "./blocks.tsx";

const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
const worked = (...steps: string[]): ContentBlock => ({
  b: "worked",
  problem: "2 × 3 + 1",
  steps: steps.map((line) => ({ do: line, why: "" })),
  answer: "7",
});

test("a worked example appears line by line and ends with its answer", async () => {
  render(<Blocks blocks={[worked("6 + 1", "7 at last")]} />);
  expect(screen.queryByText("7 at last")).toBeNull();
  await press("Next line");
  expect(screen.getByText("7 at last")).toBeVisible();
  await press("Show the answer");
  expect(screen.getByText(/^Answer:/)).toHaveTextContent("Answer: 7");
  expect(screen.queryByRole("button")).toBeNull();
});

test("a question is interactive in the text, but not inside a revealed answer", async () => {
  const question: ContentBlock = { b: "question", q: "q1" };
  const reveal: ContentBlock = {
    b: "reveal",
    prompt: "Think.",
    blocks: [question, { b: "text", md: "So." }],
  };
  const unknown: ContentBlock = { b: "question", q: "gone" };
  const ask = (id: string) => id === "q1" && <p>Asked: {id}</p>;
  const { container } = render(<Blocks blocks={[unknown, question, reveal]} question={ask} />);
  expect(container.querySelector(".blocks")?.childElementCount).toBe(2);
  await press("I have an answer. Show me");
  expect(screen.getByText("So.")).toBeVisible();
  expect(screen.getAllByText("Asked: q1")).toHaveLength(1);
});

test("a slider moves the figure and its readout", () => {
  const figure: Figure = {
    type: "drawing",
    w: 100,
    h: 50,
    shapes: [{ s: "circle", x: "10*u", y: 20, r: 5 }],
    params: [{ id: "u", label: "Distance", min: 0, max: 9, step: 1, initial: 2 }],
    readout: "{u/3} m and {1/(u-7)} m",
  };
  render(<Blocks blocks={[{ b: "figure", figure, alt: "A ball that rolls." }]} />);
  const circle = screen.getByRole("img", { name: "A ball that rolls." }).querySelector("circle");
  expect(circle).toHaveAttribute("cx", "20");
  fireEvent.change(screen.getByRole("slider", { name: "Distance" }), { target: { value: "7" } });
  expect(circle).toHaveAttribute("cx", "70");
  expect(screen.getByRole("status")).toHaveTextContent("2.333 m and — m");
});

const drawing = (more: object) => ({ type: "drawing", w: 10, h: 10, shapes: [], ...more });
const graph = (expr: string) => ({ type: "graph", x: [0, 1], y: [0, 1], curves: [{ expr }] });
const figureOf = (figure: object) => ({ b: "figure", alt: "In words.", figure }) as ContentBlock;
const text = (md: string): ContentBlock => ({ b: "text", md });
const huge = "x".repeat(900);

test.each<[string, unknown, RegExp | string]>([
  ["markup in a text", text("<img src=x onerror=alert(1)>"), "<img src=x onerror=alert(1)>"],
  ["a link in a formula", text("\\(\\href{javascript:alert(1)}{x}\\)"), /x/],
  ["a formula that multiplies itself", text(`\\(\\def\\a{${huge}}${"\\a".repeat(300)}\\)`), /\\def/],
  ["a formula without end", text(`\\(${"{".repeat(1e6)}\\)`), /\{/],
  ["a formula nested too deep", text(`\\(${"\\frac{".repeat(300)}\\)`), /frac/],
  ["an expression that is a program", figureOf(graph("constructor(1)")), "In words."],
  ["an expression without end", figureOf(graph("1+".repeat(1e5))), "In words."],
  [
    "a number line of a thousand million",
    figureOf({ type: "numberline", min: 0, max: 1e9, step: 1 }),
    "In words.",
  ],
  [
    "more shapes than can be drawn",
    figureOf(drawing({ shapes: Array(1e5).fill({ s: "circle" }) })),
    "In words.",
  ],
  ["a picture without a size", figureOf(drawing({ w: 0 })), "In words."],
  ["an invalid figure", figureOf(drawing({ shapes: 5 })), "In words."],
  ["a block without its text", { b: "text" }, "This part can't be shown."],
  ["an unknown kind of block", { b: "video", src: "x" }, /^What follows.$/],
])("%s doesn't affect the blocks around it", (_case, block, shown) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { container } = render(<Blocks blocks={[block as ContentBlock, text("What follows.")]} />);
  expect(container.querySelector("img, script, a, [onerror]")).toBeNull();
  expect(container).toHaveTextContent(shown);
  expect(screen.getByText("What follows.")).toBeVisible();
});
