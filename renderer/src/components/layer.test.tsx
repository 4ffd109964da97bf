import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test } from "vitest";
import { renderPage } from "~/test-page.tsx";
import { Dialog } from "./dialog.tsx";
import { Menu } from "./menu.tsx";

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
