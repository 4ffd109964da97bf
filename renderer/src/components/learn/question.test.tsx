import { render, screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import type { LessonQuestion } from "#common/learn/questions.ts";
import { ignoreStrayPresses } from "~/lib/keyboard/stray-presses.ts";
import { AskedQuestion } from "./asked-question.tsx";

const about = { id: "q", skill: "s", solution: [{ b: "text", md: "Because." }] as const };
const ask = (question: object, more = {}) => {
  const onMarked = vi.fn();
  const q = { ...about, stem: "Which \\(x^2\\)?", ...question } as unknown as LessonQuestion;
  const view = render(<AskedQuestion question={q} seed="s" onMarked={onMarked} {...more} />);
  return { onMarked, ...view };
};
const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));
const solution = () => screen.getByText("Solution").closest("details");

const options = [
  { id: "a", text: "One", correct: false, why: "Too **small**." },
  { id: "b", text: "Two", correct: true, why: "Yes." },
];

test("a wrong choice shows its explanation and the right option", async () => {
  const { onMarked } = ask({ mode: "choice", options });
  const group = screen.getByRole("radiogroup", { name: "Which x to the power 2?" });
  await press("Check answer");
  expect(screen.getByRole("alert")).toHaveTextContent("Choose or type an answer first.");

  await userEvent.click(within(group).getByRole("radio", { name: /A\s*One/ }));
  expect(screen.queryByRole("alert")).toBeNull();
  await press("Check answer");
  expect(onMarked).toHaveBeenCalledTimes(1);
  expect(screen.getByText("Not quite")).toBeVisible();
  expect(screen.getByText("small")).toBeVisible();
  expect(solution()).toHaveAttribute("open");
  expect(within(group).getByRole("radio", { name: /Your answer\s*One/ })).toBeDisabled();
  expect(within(group).getByRole("radio", { name: /Correct\s*Two/ })).toBeDisabled();
  expect(screen.queryByRole("button", { name: "Check answer" })).toBeNull();
});

test("a typed number can be checked with Enter and corrected once", async () => {
  ask(
    {
      mode: "number",
      answer: 8,
      unit: "cm",
      traps: [{ value: -8, why: "The sign." }],
      hints: ["One", "Two"],
    },
    { tries: 2, hasHints: true },
  );
  const field = screen.getByRole("textbox", { name: "Your answer" });
  await userEvent.type(field, "  {Enter}");
  expect(screen.getByRole("alert")).toHaveTextContent("Choose or type an answer first.");
  await userEvent.type(field, "eight{Enter}");
  expect(screen.getByRole("alert")).toHaveTextContent("Type a number, like 8, −3 or 3/4.");

  await userEvent.clear(field);
  await userEvent.type(field, "-8{Enter}");
  expect(screen.getByText("Not yet. Read this, then try once more.")).toBeVisible();
  await press("Hint");
  await press("Another hint");
  expect(screen.queryByRole("button", { name: /hint/i })).toBeNull();

  await userEvent.clear(field);
  await userEvent.type(field, "8 cm{Enter}");
  expect(screen.getByText("Correct")).toBeVisible();
  expect(solution()).not.toHaveAttribute("open");
  expect(field).toBeDisabled();
});

test("items are put in order with the keyboard alone, also when two are alike", async () => {
  ask({ mode: "order", items: ["wash", "rinse", "wash"], why: "Twice." });
  const order = () => screen.getAllByRole("listitem").map((row) => row.textContent?.slice(1));
  for (let moves = 0; order().join() !== "wash,rinse,wash" && moves < 3; moves += 1) {
    const place = order().indexOf("rinse");
    const button = screen.getByRole("button", { name: place === 0 ? "Move down: rinse" : "Move up: rinse" });
    button.focus();
    await userEvent.keyboard("{Enter}");
    expect(document.activeElement).toHaveAccessibleName(/^Move (up|down): rinse$/);
  }
  await press("Check answer");
  expect(screen.getByText("Correct")).toBeVisible();
});

test("every item needs its match, and a wrong one names the right one", async () => {
  const pairs = [
    { left: "Lagos", right: "Ikeja" },
    { left: "Oyo", right: "Ibadan" },
  ];
  ask({ mode: "match", pairs, why: "Capitals." });
  await userEvent.selectOptions(screen.getByRole("combobox", { name: "Lagos" }), "Ibadan");
  await press("Check answer");
  expect(screen.getByRole("alert")).toHaveTextContent("Match every item first.");
  await userEvent.selectOptions(screen.getByRole("combobox", { name: "Oyo" }), "Ibadan");
  await press("Check answer");
  expect(screen.getByText("Right match: Ikeja")).toBeVisible();
  expect(screen.queryByText("Right match: Ibadan")).toBeNull();
});

// The last test, because the others press faster than people do.
test("the same answer may be the second try, but a double press isn't one", async () => {
  ignoreStrayPresses();
  const { unmount } = ask({ mode: "choice", options }, { tries: 2 });
  await userEvent.click(screen.getByRole("radio", { name: /One/ }));
  await userEvent.dblClick(screen.getByRole("button", { name: "Check answer" }));
  expect(screen.getByText(/^Not yet/)).toBeVisible();
  await userEvent.click(screen.getByRole("radio", { name: /One/ }));
  await press("Check answer");
  expect(screen.getByText("Not quite")).toBeVisible();
  unmount();

  ask({ mode: "text", accept: ["osmosis"] }, { tries: 2 });
  await userEvent.type(screen.getByRole("textbox"), "diffusion{Enter}{Enter}");
  expect(screen.getByText(/^Not yet/)).toBeVisible();
});
