import { act, render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { reloadPage } from "~/lib/navigation/load-page.ts";
import { markSetupComplete, saveSession } from "~/lib/session/session.ts";
import { keepFocusOnScreen } from "./lib/keyboard/screen-focus.ts";
import { useWholeWindow } from "./lib/navigation/use-whole-window.ts";
import { routes } from "./routes.tsx";

vi.mock("~/lib/navigation/load-page.ts", { spy: true });

vi.mock("./app/streak/page.tsx", () => ({
  get default() {
    throw new Error("The file cannot be read.");
  },
}));
vi.mock("./app/home/quotes/page.tsx", () => ({ default: () => <h1>Saved quotes</h1> }));
vi.mock("./app/subject-manager/page.tsx", () => ({ default: Player }));

/** A page that fills the window from its second step on. */
function Player() {
  const [step, setStep] = useState(1);
  return (
    <main>
      <button type="button" onClick={() => setStep(step + 1)}>
        Step {step}
      </button>
      {step > 1 && <WholeWindow />}
    </main>
  );
}

function WholeWindow() {
  useWholeWindow();
  return null;
}

function open(path: string) {
  const router = createMemoryRouter(routes, { initialEntries: [path] });
  render(<RouterProvider router={router} />);
  return router;
}

/** The first load of a page takes a busy computer a while. */
const TIMEOUT = { timeout: 15_000 };
const heading = (name: string) => screen.findByRole("heading", { level: 1, name }, TIMEOUT);
const rail = () => screen.queryByRole("navigation", { name: "Main" });

beforeEach(() => {
  answerRequests(() => [404]);
  vi.stubGlobal("scrollTo", () => {});
  saveSession("token", "refresh", undefined, { id: "ada" });
  markSetupComplete();
});

test("the rail stays mounted between pages, and the focus moves to the new page", async () => {
  const end = keepFocusOnScreen();
  open("/help");
  await heading("How can we help you?");
  const before = rail();
  expect(screen.getByRole("link", { current: "page" })).toHaveAccessibleName("Settings");
  screen.getByRole("link", { name: "Performance" }).focus();
  await userEvent.keyboard("{Enter}");
  expect(await heading("Performance")).toBeVisible();
  expect(rail()).toBe(before);
  expect(screen.getByRole("link", { current: "page" })).toHaveAccessibleName("Performance");
  await waitFor(() => expect(screen.getByRole("heading", { level: 1 })).toHaveFocus(), TIMEOUT);
  end();
});

test("the rail is hidden during a test", async () => {
  const router = open("/help");
  await heading("How can we help you?");
  await act(() => router.navigate("/test-taking"));
  expect(await screen.findByRole("link", { name: "Go to Tests" }, TIMEOUT)).toBeVisible();
  expect(rail()).toBeNull();
});

test("a page whose flag is off redirects before it shows anything", async () => {
  const router = open("/help");
  await heading("How can we help you?");
  await act(() => router.navigate("/home/quotes"));
  expect(screen.queryByText("Saved quotes")).toBeNull();
  await waitFor(() => expect(router.state.location.pathname).toBe("/"), TIMEOUT);
});

test("a player keeps its state when it hides the rail, and the next page shows the rail again", async () => {
  const router = open("/subject-manager");
  await userEvent.click(await screen.findByRole("button", { name: "Step 1" }, TIMEOUT));
  expect(screen.getByRole("button", { name: "Step 2" })).toBeVisible();
  expect(rail()).toBeNull();
  await act(() => router.navigate("/help"));
  expect(rail()).toBeVisible();
});

test("a page whose file couldn't be loaded can be retried, and its error doesn't stay on the next page", async () => {
  const router = open("/help");
  await heading("How can we help you?");
  await act(() => router.navigate("/streak"));
  await userEvent.click(await screen.findByRole("button", { name: "Try again" }, TIMEOUT));
  await waitFor(() => expect(reloadPage).toHaveBeenCalledOnce());
  await act(() => router.navigate(-1));
  await heading("How can we help you?");
});
