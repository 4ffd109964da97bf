import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { tellThrough } from "../tell.ts";
import { limitTexts } from "./limit-texts.ts";

const told = vi.fn();
tellThrough(told);
limitTexts();

test.each([
  ["a line", <input key="" />, 500, 300],
  ["a text", <textarea key="" />, 25_000, 20_000],
  ["a field with its own limit", <input key="" maxLength={80} />, 100, 80],
  ["an older, longer text", <input key="" defaultValue={"a".repeat(400)} />, 10, 400],
])("%s says that the end of a pasted text is missing", async (_field, field, pasted, kept) => {
  told.mockClear();
  render(field);
  await userEvent.click(screen.getByRole("textbox"));
  await userEvent.paste("b".repeat(pasted));
  expect((screen.getByRole("textbox") as HTMLInputElement).value).toHaveLength(kept);
  expect(told).toHaveBeenCalledTimes(1);
});

test("what fits is pasted without a word, also in place of a longer text", async () => {
  told.mockClear();
  render(<input defaultValue={"a".repeat(400)} />);
  await userEvent.tripleClick(screen.getByRole("textbox"));
  await userEvent.paste("b".repeat(350));
  expect(screen.getByRole("textbox")).toHaveValue("b".repeat(350));
  expect(told).not.toHaveBeenCalled();
});
