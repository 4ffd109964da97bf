import { screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { type PagePath, pathTo } from "~/lib/navigation/pages.ts";
import { useSyncStore } from "~/lib/use-sync-store.ts";
import { Segmented } from "./choices.tsx";
import { BackButton } from "./icon-button.tsx";
import { Group, Row, Screen, StatePanel } from "./page-kit.tsx";

test("a row is a link, a button or plain text", () => {
  renderPage(
    <Group>
      <Row title="Lessons" href={pathTo("lessons")} current />
      <Row title="Timer" onClick={() => {}} current />
      <Row title="Score" current />
      {null}
      {false}
    </Group>,
  );
  expect(screen.getByRole("link", { name: "Lessons", current: "page" })).toHaveAttribute("href", "/lessons");
  expect(screen.getByRole("button", { name: "Timer", current: false })).toBeVisible();
  expect(screen.getAllByRole("listitem")).toHaveLength(3);
  const score = screen.getByText("Score").closest("li");
  expect(score?.querySelector("a, button, svg, [aria-current]")).toBeNull();
});

test("a row's trailing content replaces the arrow", () => {
  renderPage(<Row title="Chemistry" href={pathTo("learn")} trailing="43%" />);
  expect(screen.getByRole("link").querySelector("svg")).toBeNull();
});

test.each([
  ["runs its action instead of leading anywhere", { href: pathTo("tests"), onClick: vi.fn() }, "/now"],
  ["leads to its path", { href: pathTo("tests") }, "/tests"],
  ["goes one step back when it knows nothing better", {}, "/before"],
])("the back button %s", async (_behaviour, props, expected) => {
  const { address } = renderPage(<BackButton {...props} />, { path: "/now" });
  await userEvent.hover(screen.getByLabelText("Back"));
  expect(await screen.findByRole("tooltip")).toHaveTextContent("Back");
  await userEvent.click(screen.getByLabelText("Back"));
  expect(address()).toBe(expected);
  if ("onClick" in props) expect(props.onClick).toHaveBeenCalledOnce();
});

test.each([
  ["/tests?subject=Physics", "/tests/", "/before"],
  ["/tests?exam=jamb", "/tests/?exam=waec", "/tests/?exam=waec"],
  ["/plan", "/tests/", "/tests/"],
])("coming from %s, the back button to %s opens %s", async (last, href, expected) => {
  const entries = [last, "/now"].map((path) => ({ url: `https://vazuzevu.localhost${path}` }));
  vi.stubGlobal("navigation", { currentEntry: { index: 1 }, entries: () => entries });
  const { address } = renderPage(<BackButton href={href as PagePath} />, { path: "/now" });
  await userEvent.click(screen.getByLabelText("Back"));
  expect(address()).toBe(expected);
});

const views = ["Topics", "Papers", "Years"].map((label) => ({ id: label, label }));

function Views() {
  const [view, setView] = useState("Years");
  return <Segmented label="View" items={views} value={view} onChange={setView} />;
}

test("arrow keys choose the next view, wrap around and move the focus", async () => {
  renderPage(<Views />);
  await userEvent.tab();
  expect(screen.getByRole("radio", { name: "Years" })).toHaveFocus();
  await userEvent.keyboard("{ArrowRight}");
  expect(screen.getByRole("radio", { name: "Topics" })).toBeChecked();
  expect(screen.getByRole("radio", { name: "Topics" })).toHaveFocus();
  await userEvent.keyboard("{ArrowLeft}");
  expect(screen.getByRole("radio", { name: "Years" })).toBeChecked();
});

test("a hero replaces the whole header, and the side column has a name", () => {
  renderPage(
    <Screen title="Learn" back={pathTo("home")} hero={<h1>Chemistry</h1>} rail={<p>Continue</p>}>
      Lessons
    </Screen>,
  );
  expect(screen.getAllByRole("heading")).toEqual([screen.getByRole("heading", { name: "Chemistry" })]);
  expect(screen.queryByLabelText("Back")).toBeNull();
  expect(within(screen.getByRole("complementary", { name: "More" })).getByText("Continue")).toBeVisible();
});

test("a panel shows its action only if the action does something", () => {
  renderPage(
    <>
      <StatePanel kind="error" title="Failed" actionLabel="Try again" onAction={() => {}} />
      <StatePanel kind="done" title="Done" actionLabel="Nowhere" />
    </>,
  );
  expect(within(screen.getByRole("alert")).getByRole("button", { name: "Try again" })).toBeVisible();
  expect(within(screen.getByRole("status")).queryByText("Nowhere")).toBeNull();
});

test("if the session has ended, a panel offers to sign in instead of trying again", () => {
  useSyncStore.setState({ signInReason: "Please sign in again." });
  renderPage(
    <>
      <StatePanel kind="offline" title="You're offline" actionLabel="Try again" onAction={() => {}} />
      <StatePanel kind="error" title="Your disk is full" actionLabel="Try again" onAction={() => {}} />
    </>,
  );
  const panel = within(screen.getByRole("status"));
  expect(panel.getByText("Please sign in again.")).toBeVisible();
  expect(panel.getByRole("link", { name: "Sign in" })).toHaveAttribute("href", "/login");
  expect(within(screen.getByRole("alert")).getByRole("button", { name: "Try again" })).toBeVisible();
});
