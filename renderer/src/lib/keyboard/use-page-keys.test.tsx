import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { Menu } from "~/components/menu.tsx";
import { Sheet } from "~/components/sheet.tsx";
import { usePageKeys } from "./use-page-keys.ts";

const pressed = vi.fn();
beforeEach(() => void pressed.mockClear());

function Keys({ of }: { of: string }) {
  const act = (name: string) => () => pressed(`${of} ${name}`);
  usePageKeys({ n: act("n"), " ": act("space"), "Alt+n": act("Alt+n"), "Ctrl+Enter": act("hand-in") });
  return null;
}

function Page({ hasSheet = false }) {
  return (
    <main>
      <Keys of="page" />
      <input aria-label="Name" />
      <select aria-label="Subject" />
      <button type="button">Next</button>
      <button type="button" onKeyDown={(press) => press.preventDefault()}>
        Own keys
      </button>
      <Menu trigger={<button type="button">More</button>} items={[{ label: "Report" }]} />
      <Sheet open={hasSheet} onOpenChange={() => {}} title="Sheet">
        <Keys of="sheet" />
      </Sheet>
    </main>
  );
}

const button = (name: string) => screen.getByRole("button", { name });

test.each([
  ["anywhere on the page", () => {}, "nN", ["page n", "page n"]],
  [
    "with a modifier only where it is asked for",
    () => {},
    "{Alt>}n{/Alt}{Control>}n{/Control}",
    ["page Alt+n"],
  ],
  ["not while typing", () => screen.getByLabelText("Name").focus(), "n ", []],
  ["not in a list of choices", () => screen.getByLabelText("Subject").focus(), "n", []],
  ["not when something else has handled the press", () => button("Own keys").focus(), "n", []],
  ["not under an open menu", () => userEvent.click(button("More")), "n", []],
  [
    "but Space presses a control that was reached with the Tab key",
    () => button("Next").focus(),
    "n ",
    ["page n"],
  ],
  ["also Space after a click", () => userEvent.click(button("Next")), "n ", ["page n", "page space"]],
])("a page's keys work %s", async (_case, prepare, keys, acts) => {
  render(<Page />);
  await prepare();
  await userEvent.keyboard(keys);
  expect(pressed.mock.calls.flat()).toEqual(acts);
});

test("while a sheet is open, its own shortcuts work and the page's don't, wherever the focus is", async () => {
  render(<Page hasSheet />);
  await userEvent.keyboard("n");
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard("n");
  expect(pressed.mock.calls.flat()).toEqual(["sheet n", "sheet n"]);
});
