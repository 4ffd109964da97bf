import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { type ConfirmOptions, useConfirm } from "./use-confirm.tsx";

function Asking({ kind, ...options }: ConfirmOptions & { kind: "confirm" | "prompt" }) {
  const asking = useConfirm();
  return (
    <>
      <button type="button" onClick={async () => answered(await asking[kind](options))}>
        Ask
      </button>
      {asking.dialog}
    </>
  );
}

const answered = vi.fn();
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
const password = {
  label: "Password",
  type: "password",
  validate: (text: string) => (text.length < 8 ? "At least 8 characters" : null),
};

test.each([
  ["the focused button, by Enter", "{Enter}", true],
  ["Escape", "{Escape}", false],
])("a question is answered by %s", async (_way, keys, answer) => {
  render(<Asking kind="confirm" title="Delete this post?" confirmLabel="Delete" destructive />);
  await press("Ask");
  expect(screen.getByRole("button", { name: "Delete" })).toHaveFocus();
  await userEvent.keyboard(keys);
  expect(answered).toHaveBeenLastCalledWith(answer);
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("an invalid value can't be submitted, and the next question starts with an empty field", async () => {
  render(<Asking kind="prompt" title="Open the backup" input={password} />);
  await press("Ask");
  expect(screen.getByLabelText("Password")).toHaveFocus();
  expect(screen.queryByText("At least 8 characters")).toBeNull();
  await userEvent.keyboard("short{Enter}");
  expect(screen.getByText("At least 8 characters")).toBeVisible();
  expect(screen.getByRole("button", { name: "Confirm" })).toBeDisabled();
  await userEvent.keyboard("er one{Enter}");
  expect(answered).toHaveBeenLastCalledWith("shorter one");
  await press("Ask");
  expect(screen.getByLabelText("Password")).toHaveValue("");
});

test.each([
  ["prompt", "Cancel", ""],
  ["confirm", "Confirm", true],
  ["confirm", "Cancel", false],
] as const)("%s with a value typed and %s pressed", async (kind, button, answer) => {
  render(<Asking kind={kind} title="Your name" input={{ label: "Name" }} />);
  await press("Ask");
  await userEvent.keyboard("Ada");
  await press(button);
  expect(answered).toHaveBeenLastCalledWith(answer);
});
