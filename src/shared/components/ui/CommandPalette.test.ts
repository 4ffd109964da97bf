import { userEvent } from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import "./CommandPalette.ts";

test("typing filters the list, the arrow keys stop at its ends, and the version is shown in the palette", async () => {
  let toggle = () => {};
  vi.stubGlobal("vazuzevu", {
    onCommandPaletteToggle: (listener: () => void) => {
      toggle = listener;
    },
    getAppVersion: async () => "1.2.0",
  });
  const palette = document.createElement("command-palette");
  document.body.append(palette);
  const field = palette.querySelector("input") as HTMLInputElement;
  const shown = () => [...palette.querySelectorAll("[role=option]")].map(({ textContent }) => textContent);
  const selected = () => palette.querySelector("[aria-selected=true]")?.textContent;
  const reopen = async () => {
    toggle();
    toggle();
    await vi.waitFor(() => expect(field).toHaveFocus());
  };

  toggle();
  await vi.waitFor(() => expect(field).toHaveFocus());
  expect(shown()).toHaveLength(13);
  await userEvent.type(field, " AR ");
  expect(shown()).toEqual(["Learn", "Flashcards", "Library"]);
  await userEvent.keyboard("{ArrowUp}");
  expect(selected()).toBe("Learn");
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}");
  expect(selected()).toBe("Library");

  await reopen();
  expect([field.value, selected()]).toEqual(["", "Home"]);
  await userEvent.type(field, "zzz{Enter}");
  expect(palette).toHaveTextContent("No matches. Try a different search.");
  await reopen();
  await userEvent.type(field, "up{Enter}");
  await vi.waitFor(() => expect(palette).toHaveTextContent("Running v1.2.0."));
  expect(palette.querySelector(".palette-layer")).toHaveAttribute("open");
});
