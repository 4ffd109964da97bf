import { fireEvent, screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test } from "vitest";
import { question, result } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { Toaster } from "~/components/toaster.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { MistakeBankScreen } from "./mistake-bank-screen.tsx";

beforeEach(() => {
  stored.testHistory.write([
    result("2026-10-05", {
      Biology: [question("leaf", null, { topic: "Plants" })],
      Physics: [question("echo", 1, { topic: "Sound" }), question("lens", 1), question("known", 0)],
    }),
  ]);
});

const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));
const asked = () =>
  Object.values(stored.activeTest.read()?.preloadedQuestions ?? {}).flatMap((rows) =>
    rows.map(({ id }) => id),
  );

test("practising mistakes uses exactly the questions shown", async () => {
  const { address } = renderPage(<MistakeBankScreen />);
  const filter = screen.getByRole("navigation", { name: "Filter by subject" });
  expect(
    within(filter)
      .getAllByRole("button")
      .map(({ textContent }) => textContent),
  ).toEqual(["All subjects 3", "Physics 2", "Biology 1"]);
  await press("Physics 2");
  await press("Sound 1");
  await press("Practise these (1)");
  expect(address()).toBe("/test-taking");
  expect(asked()).toEqual(["echo"]);
});

test("selected mistakes stay selected behind a filter", async () => {
  renderPage(<MistakeBankScreen />);
  for (const box of screen.getAllByRole("checkbox").slice(0, 2)) await userEvent.click(box);
  await press("Physics 2");
  expect(screen.getByText("2 selected")).toBeVisible();
  await press("Practise selected");
  expect(asked()).toEqual(["leaf", "echo"]);
});

test("a mistake opens with its options, and can be removed from the list and restored", async () => {
  renderPage(
    <>
      <MistakeBankScreen />
      <Toaster />
    </>,
  );
  await press(/^Question echo.*Physics · Sound · Missed 1×/);
  expect(screen.getByRole("list", { name: "Options" })).toHaveTextContent("ArightCorrectBwrongYour answer");
  await press("Remove from list");
  expect(screen.getByRole("button", { name: /^Question lens/ })).toHaveFocus();
  expect(screen.getByRole("button", { name: "Practise all (2)" })).toBeVisible();
  fireEvent.click(await screen.findByRole("button", { name: "Undo" }));
  expect(screen.getByRole("button", { name: "Practise all (3)" })).toBeVisible();
});
