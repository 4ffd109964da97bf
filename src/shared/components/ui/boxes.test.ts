import { getByRole, getByTitle } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";
import { el } from "../../../core/element.ts";
import { dialog } from "./dialog.ts";
import { ask } from "./message-box.ts";

test("a message box can be used with the keyboard alone", async () => {
  const answer = ask("Go on?", { yes: "Yes", no: "No" });
  expect(getByRole(document.body, "button", { name: "No" })).toHaveFocus();
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}{Enter}");
  expect(await answer).toBe("yes");
});

test("a dialog can be used with the keyboard, and Escape doesn't close it", async () => {
  const field = el("input");
  const box = dialog("Exam", "When is it?", field);
  box.showModal();
  field.focus();
  await userEvent.keyboard("{Escape}{Tab}");
  expect(box.open).toBe(true);
  expect(getByTitle(box, "Close")).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  expect(box.open).toBe(false);
});
