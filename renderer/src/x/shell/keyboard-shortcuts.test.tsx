import { act, fireEvent, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { Menu } from "~/components/menu.tsx";
import { usePageKeys } from "~/lib/keyboard/use-page-keys.ts";
import { KeyboardShortcuts } from "./keyboard-shortcuts.tsx";

const pageKey = vi.fn();
let hearSettings = () => {};

function Page() {
  usePageKeys({ t: pageKey, n: pageKey });
  return (
    <main>
      <input aria-label="Name" />
      <KeyboardShortcuts />
    </main>
  );
}

beforeEach(() => {
  pageKey.mockClear();
  vi.stubGlobal("vazuzevu", {
    onNavigateSettings: (listener: () => void) => {
      hearSettings = listener;
      return () => {};
    },
  });
});

test.each([
  ["g and a letter open a page, whatever the page does with the letter", "gt", "/tests", 0],
  ["a letter alone is the page's", "t", "/", 1],
  ["a letter without a page ends it", "gxt", "/", 1],
  ["Escape ends it", "g{Escape}t", "/", 1],
  ["with Ctrl it is something else", "{Control>}g{/Control}t", "/", 1],
])("%s", async (_rule, keys, place, pressed) => {
  const { address } = renderPage(<Page />);
  await userEvent.keyboard(keys);
  expect(address()).toBe(place);
  expect(pageKey).toHaveBeenCalledTimes(pressed);
});

test("a shortcut waits two seconds for its letter and is ignored while the student types", async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  renderPage(<Page />);
  await userEvent.keyboard("g");
  expect(screen.getByRole("status")).toHaveTextContent("Go to… press a key, or ? for the list");
  act(() => void vi.advanceTimersByTime(2000));
  expect(screen.queryByRole("status")).toBeNull();
  await userEvent.type(screen.getByRole("textbox"), "gt?");
  expect(screen.getByRole("textbox")).toHaveValue("gt?");
  expect(screen.queryByRole("status")).toBeNull();
  vi.useRealTimers();
});

test('"?" opens the list of shortcuts, which also work in it', async () => {
  const { address } = renderPage(<Page />);
  await userEvent.keyboard("?");
  expect(screen.getByRole("dialog", { name: "Keyboard shortcuts" })).toHaveTextContent("Your mistakesM");
  await userEvent.keyboard("gt");
  expect(address()).toBe("/tests");
  expect(screen.queryByRole("dialog")).toBeNull();
  act(() => void hearSettings());
  expect(address()).toBe("/settings");
});

test("in an open list or menu, letters choose an entry", async () => {
  const { address } = renderPage(
    <>
      <Page />
      <Menu trigger={<button type="button">More</button>} items={[{ label: "Gist" }, { label: "Title" }]} />
      <option>Geography</option>
    </>,
  );
  for (const key of ["g", "t"]) fireEvent.keyDown(screen.getByRole("option"), { key });
  await userEvent.click(screen.getByRole("button", { name: "More" }));
  await userEvent.keyboard("gt");
  await vi.waitFor(() => expect(screen.getByRole("menuitem", { name: "Gist" })).toHaveFocus());
  expect([address(), pageKey.mock.calls]).toEqual(["/", []]);
});
