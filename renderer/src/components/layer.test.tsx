import { render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { tell } from "~/lib/tell.ts";
import { Action } from "./action.tsx";
import { Dialog, ReadingDialog } from "./dialog.tsx";
import { Menu } from "./menu.tsx";
import { Sheet } from "./sheet.tsx";
import { Toaster } from "./toaster.tsx";

function Post() {
  const [isAsking, setAsking] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setAsking(true)}>
        Delete
      </button>
      <Menu
        trigger={<button type="button">More</button>}
        items={[{ label: "Delete all", onSelect: () => setAsking(true) }]}
      />
      <Dialog open={isAsking} onOpenChange={setAsking} title="Delete?" />
    </>
  );
}

test.each([
  ["the button that opened it", ["Delete"], "Delete"],
  ["the menu's button when a menu opened it", ["More", "Delete all"], "More"],
])("the focus returns from a closed dialog to %s", async (_case, presses, expected) => {
  renderPage(<Post />);
  for (const name of presses) await userEvent.click(screen.getByText(name));
  await screen.findByRole("dialog", { name: "Delete?" });
  await userEvent.keyboard("{Escape}");
  await waitFor(() => expect(screen.getByText(expected)).toHaveFocus());
});

function ListOfOne() {
  const [post, setPost] = useState<"listed" | "in question" | "deleted">("listed");
  return (
    <>
      <ul>
        {post !== "deleted" && (
          <li>
            <button type="button" onClick={() => setPost("in question")}>
              Delete
            </button>
          </li>
        )}
      </ul>
      <Dialog open={post === "in question"} onOpenChange={() => setPost("deleted")} title="Delete?" />
    </>
  );
}

test("if the opening button was deleted with its item, the focus moves to the list", async () => {
  renderPage(<ListOfOne />);
  await userEvent.click(screen.getByText("Delete"));
  await userEvent.keyboard("{Escape}");
  await waitFor(() => expect(screen.getByRole("list")).toHaveFocus());
});

function Profile() {
  const [isOpen, setOpen] = useState(true);
  return (
    <>
      <main>
        <h1>Welcome</h1>
      </main>
      <Sheet open={isOpen} onOpenChange={setOpen} title="Your profile" />
    </>
  );
}

test("if a sheet opened by itself, the focus moves to the page's heading", async () => {
  renderPage(<Profile />);
  await userEvent.keyboard("{Escape}");
  await waitFor(() => expect(screen.getByRole("heading", { name: "Welcome" })).toHaveFocus());
});

function Rail() {
  const [screen, setScreen] = useState("Home");
  const [isOpen, setOpen] = useState(false);
  const toPlan = () => {
    setScreen("Plan");
    setOpen(false);
  };
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Profile
      </button>
      <main key={screen}>
        <h1>{screen}</h1>
      </main>
      <Sheet open={isOpen} onOpenChange={setOpen} title="Profile">
        <Action onClick={toPlan}>Open plan</Action>
      </Sheet>
    </>
  );
}

test("a sheet that led to another screen leaves the focus there, not on its button in the rail", async () => {
  renderPage(<Rail />);
  await userEvent.click(screen.getByText("Profile"));
  await userEvent.click(await screen.findByText("Open plan"));
  await waitFor(() => expect(screen.getByRole("heading", { name: "Plan" })).toHaveFocus());
});

test("a sheet stays open when a message above it is pressed", async () => {
  // Only the style sheet lets messages be pressed while a sheet is open.
  const { click } = userEvent.setup({ pointerEventsCheck: 0 });
  const onOpenChange = vi.fn();
  render(
    <>
      <Sheet open onOpenChange={onOpenChange} title="Report" />
      <Toaster />
    </>,
  );
  tell.warning("Your report didn't go through.");
  await click(await screen.findByText("Your report didn't go through."));
  expect(onOpenChange).not.toHaveBeenCalled();
  await click(document.querySelector(".scrim") as HTMLElement);
  expect(onOpenChange).toHaveBeenCalledWith(false);
});

test("a dialog above a sheet focuses its `autoFocus` button", () => {
  const layers = (isAsking: boolean) => (
    <>
      <Sheet open onOpenChange={() => {}} title="Profile" />
      <Dialog
        open={isAsking}
        onOpenChange={() => {}}
        title="Sign out?"
        footer={
          <>
            <Action>Cancel</Action>
            <Action autoFocus>Sign out</Action>
          </>
        }
      />
    </>
  );
  const { rerender } = render(layers(false));
  rerender(layers(true));
  expect(screen.getByRole("button", { name: "Sign out" })).toHaveFocus();
});

test("a long text can be focused and scrolled with the keyboard", async () => {
  renderPage(
    <ReadingDialog open onOpenChange={() => {}} title="Question" description="" actions={null} id="1">
      Long
    </ReadingDialog>,
  );
  await userEvent.tab();
  expect(screen.getByText("Long")).toHaveFocus();
});
