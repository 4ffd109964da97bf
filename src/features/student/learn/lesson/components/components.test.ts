import { getByPlaceholderText, getByRole, getByText, queryByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ItemContent } from "~/lib/lessons/item-kinds.ts";
import type { KindName } from "../../../../../core/learn/learn-types.ts";
import { LearnTypes } from "../../../../../core/learn/learn-types.ts";
import type { kitElement, kitIcon } from "./kit.ts";
import { LessonComponents } from "./LessonComponents.ts";

let page: HTMLElement;
const onDone = vi.fn();
const user = userEvent.setup();

beforeEach(() => onDone.mockReset());
afterEach(() => page.remove());

function open(kind: KindName, content: ItemContent) {
  const item = LessonComponents[kind]?.({ kind: LearnTypes.ComponentKind[kind], ...content }, onDone);
  page = document.body.appendChild(item as HTMLElement);
}
async function press(...names: string[]) {
  for (const name of names) await user.click(getByRole(page, "button", { name }));
}
const result = () => onDone.mock.lastCall?.[0];
const text = () => page.textContent;

const options = [
  { id: "a", text: "<b>Root</b>", correct: false, misconceptionId: "upside-down" },
  { id: "b", text: "Leaf", correct: true },
];

test.each<[KindName, ItemContent, string, string, object]>([
  [
    "MCQ",
    { stem: "Where?", options },
    "A<b>Root</b>",
    "The correct answer was B.",
    { chosenOptionId: "a", misconceptionId: "upside-down" },
  ],
  [
    "FillBlank",
    { sentence: "In the __BLANK__.", options },
    "<b>Root</b>",
    "In the <b>Root</b>.",
    { chosenOptionId: "a", misconceptionId: "upside-down" },
  ],
  [
    "OddOneOut",
    {
      prompt: "Which?",
      items: [
        { id: "x", text: "Fern" },
        { id: "y", text: "Yeast", isOdd: true },
      ],
    },
    "Fern",
    'The odd one was "Yeast"',
    { chosenOptionId: "x" },
  ],
  [
    "FactMyth",
    { statement: "Yeast is a plant.", explanation: "It is a fungus.", misconceptionId: "no-fungi" },
    "Fact",
    "Not quite — This is a MYTHIt is a fungus.",
    { chosenOptionId: "fact", misconceptionId: "no-fungi" },
  ],
])("%s: the first answer counts, and the right one is shown", async (kind, content, wrong, told, chosen) => {
  open(kind, content);
  await press(wrong);
  expect(text()).toContain(told);
  for (const button of page.querySelectorAll("button")) await user.click(button);
  expect(onDone).toHaveBeenCalledTimes(1);
  expect(result()).toEqual({ correct: false, ...chosen, responseTimeMs: expect.any(Number) });
});

test.each<[KindName, ItemContent]>([
  ["MCQ", {}],
  ["FillBlank", { sentence: "Nothing __BLANK__" }],
  ["OddOneOut", { items: [] }],
  ["Matrix", {}],
  ["Chain", { steps: [{ prompt: "2 + 2", expected: "4", revealed: true }] }],
  ["Numeric", { stem: "How many?" }],
])("%s without a question completes itself", async (kind, content) => {
  open(kind, content);
  expect(onDone).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(result()).toMatchObject({ correct: true }));
});

test("a highlighted word opens its hint and closes it again", async () => {
  const highlights = [
    { word: "cell", hint: "The smallest living part." },
    { word: "A", hint: "Comes before the first word, so it can't be marked." },
    { word: "cell", hint: "Another hint" },
  ];
  open("Definition", { term: "Tissue", definition: "A cell beside a cell beside a cell", highlights });
  const [first] = page.querySelectorAll(".word");
  expect(page.querySelectorAll(".word")).toHaveLength(2);
  await user.click(first as Element);
  expect(text()).toContain("The smallest living part.");
  expect(getByText(page, "Tap a highlighted word for a hint")).not.toBeVisible();
  await user.click(first as Element);
  expect(queryByText(page, "The smallest living part.")).toBeNull();
});

test("wrong attempts at a match don't count, and partners with the same text are interchangeable", async () => {
  const pairs = [
    { id: "1", left: "Frog", right: "Amphibian" },
    { id: "2", left: "Toad", right: "Amphibian" },
    { id: "3", left: "Lizard", right: "Reptile" },
  ];
  open("Matrix", { pairs });
  await press("Frog", "Reptile");
  expect(getByRole(page, "button", { name: "Reptile" })).toHaveClass("wrong");
  // The next selection works only after the wrong pair's red has disappeared.
  const [one, other] = page.querySelectorAll(".match > :last-child .option:not(.wrong)");
  await user.click(other as Element);
  expect(text()).toContain("(1/3 matched)");
  await press("Toad");
  await user.click(one as Element);
  await press("Lizard", "Reptile");
  expect(getByText(page, "All pairs matched!")).toBeVisible();
  expect(result()).toMatchObject({ correct: true });
});

test("a chain continues after any answer that its author accepts", async () => {
  const steps = [
    { prompt: "Where to?", expected: "in the root", accept: ["root"] },
    { prompt: "How many?", expected: "2 cells" },
  ];
  open("Chain", { problem: "Water", steps });
  const answer = (typed: string) => user.type(getByPlaceholderText(page, "Your answer…"), `${typed}{Enter}`);
  await answer("leaf");
  expect(text()).toContain("Try again — check your working.");
  await answer(" ROOT ");
  expect(text()).not.toContain("Try again");
  await answer("3 cells");
  expect(onDone).not.toHaveBeenCalled();
  await answer("2 cells");
  expect(result()).toMatchObject({ correct: true });
});

test.each([
  ["right, whichever of two equal entries comes first", ["Wash", "Heat", "Wash"], true],
  ["wrong, and told in the right order", ["Heat", "Wash", "Wash"], false],
])("an order is %s", async (_case, order, correct) => {
  open("Sequence", { correctOrder: ["Wash", "Heat", "Wash"] });
  expect(getByRole(page, "button", { name: "Check Order" })).toBeDisabled();
  for (const name of order) {
    const chips = [...page.querySelectorAll<HTMLElement>(".two .option")];
    await user.click(chips.findLast(({ textContent }) => textContent === name) as Element);
  }
  await press("Check Order");
  expect(result()).toMatchObject({ correct });
  expect(text()?.includes("Correct order1. Wash2. Heat3. Wash")).toBe(!correct);
});

test.each([
  ["9.5", true],
  ["10.51", false],
  [".5{Backspace}{Backspace}10.4.9", true],
  ["10.", true],
])("the number %s is typed anywhere on the page, until it is checked", async (typed, correct) => {
  open("Numeric", { stem: "How long?", unit: "cm", accepted: { value: 10, tolerance: 0.5 } });
  await user.keyboard(`${typed}{Enter}77{Enter}`);
  expect(onDone).toHaveBeenCalledTimes(1);
  expect(result()).toMatchObject({ correct });
  expect(text()).toContain(correct ? "Correct!" : "The answer is 10 cm (±0.5).");
  expect(text()).not.toContain("77");
});

test("a component that is a plain script builds its element with the kit, which removes scripts from markup", () => {
  const { LC } = window as unknown as { LC: { el: typeof kitElement; icon: typeof kitIcon } };
  LessonComponents.Hotspot = ({ label }, onDone) =>
    LC.el("div", { class: "hotspot" }, [
      LC.icon("zap"),
      null,
      LC.el("button", {
        html: `<b>${label}</b><img src="x" onerror="steal()">`,
        on: { click: () => onDone({ correct: true }) },
      }),
    ]);
  open("Hotspot", { label: "Heart" });
  expect(page.outerHTML).not.toContain("steal");
  getByRole(page, "button", { name: "Heart" }).click();
  expect(onDone).toHaveBeenCalledOnce();
});

test.each([
  [["√", "2"], Math.SQRT2],
  [["2", "π"], 2 * Math.PI],
  [["3", "²", "×", "2"], 18],
  [["π", "÷", "4"], Math.PI / 4],
])("the algebra keys %j have their value", async (keys, value) => {
  open("Numeric", { keypad: "algebra", accepted: { value, tolerance: 0 } });
  await press(...keys, "Check");
  expect(result()).toMatchObject({ correct: true });
});
