import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { NoSubjects } from "./no-subjects.tsx";
import { ErrorState } from "./page-layout.tsx";
import { Sheet } from "./sheet.tsx";

test("an error is an alert with a retry button; being offline is only a status", async () => {
  const onRetry = vi.fn();
  renderPage(
    <>
      <ErrorState title="No papers" onRetry={onRetry} />
      <ErrorState offline title="No posts" description="Posts need a connection." />
    </>,
  );
  expect(screen.getByRole("alert")).toHaveTextContent(/^No papersYour saved work is safe\./);
  expect(screen.getByRole("status")).toHaveTextContent(/^You're offlinePosts need a connection\.$/);
  await userEvent.click(screen.getByRole("button", { name: "Try again" }));
  expect(onRetry).toHaveBeenCalledOnce();
});

test("without subjects, the page offers to add one and names what the student wanted to do", () => {
  renderPage(<NoSubjects action="build a test" />);
  expect(screen.getByText(/everything you need to build a test comes down with it/)).toBeVisible();
  expect(screen.getByRole("link", { name: "Add a subject" })).toHaveAttribute("href", "/subject-manager");
});

test.each([
  ["its description", { title: "Alerts", description: "2 new" }, "2 new"],
  ["its title when it has nothing more to say", { title: "Alerts" }, "Alerts"],
  ["a plain word when the title is more than words", { title: <b>Alerts</b> }, "Panel"],
])("a sheet is described to screen readers by %s", async (_case, props, description) => {
  const onOpenChange = vi.fn();
  renderPage(<Sheet open onOpenChange={onOpenChange} {...props} />);
  expect(screen.getByRole("dialog", { name: "Alerts" })).toHaveAccessibleDescription(description);
  await userEvent.click(screen.getByRole("button", { name: "Close" }));
  expect(onOpenChange).toHaveBeenCalledWith(false);
});
