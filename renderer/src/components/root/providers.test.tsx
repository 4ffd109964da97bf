import { render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import type { ComponentType } from "react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { expect, test, vi } from "vitest";
import { markSetupComplete, saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import page from "../../../index.html?raw";
import { Providers } from "./providers.tsx";

function open(path: string, Page: ComponentType = () => <h1>The page</h1>) {
  const element = (
    <Providers>
      <Page />
    </Providers>
  );
  const router = createMemoryRouter([{ path: "*", element }], { initialEntries: [path] });
  render(<RouterProvider router={router} />);
  return router;
}

const signIn = (name = "Ada") => saveSession("token", "refresh", undefined, { id: "ada", name });
const signInSetUp = () => {
  signIn();
  markSetupComplete();
};

test.each([
  ["a new computer begins with the introduction", () => {}, "/", "/onboarding/carousel"],
  ["a computer that was set up asks to sign in", markSetupComplete, "/tests/", "/login"],
  ["a student without setup chooses a class first", () => signIn(), "/", "/education-stage"],
  ["a student without a name is asked for it before", () => signIn(""), "/", "/profile-complete"],
  ["a student who is set up gets the page", signInSetUp, "/tests/", "/tests/"],
  ["a signed-in student may still open the sign-in page", signInSetUp, "/login/", "/login/"],
  ["a path that only begins like a public one is private", () => {}, "/logins", "/onboarding/carousel"],
])("%s", async (_case, prepare, path, shown) => {
  prepare();
  const router = open(path);
  await waitFor(() => expect(router.state.location.pathname).toBe(shown));
  expect(await screen.findByRole("heading", { name: "The page" })).toBeVisible();
});

test("a failed page shows an error screen and can be retried", async () => {
  let works = false;
  open("/help", () => {
    if (!works) throw new Error("broken");
    return <h1>The page</h1>;
  });
  expect(await screen.findByRole("alert")).toHaveTextContent("This page stopped working");
  expect(stored.errorLog.read().at(-1)).toMatchObject({ message: "broken", fatal: true });
  works = true;
  await userEvent.click(screen.getByRole("button", { name: "Try again" }));
  expect(screen.getByRole("heading", { name: "The page" })).toBeVisible();
});

test("theme and page kit are set before anything is painted", () => {
  let system = { matches: false, change: () => {} };
  vi.stubGlobal("matchMedia", () => ({
    get matches() {
      return system.matches;
    },
    addEventListener: (_: string, change: () => void) => Object.assign(system, { change }),
  }));
  const root = document.documentElement;
  const look = () => [root.classList.contains("dark"), root.dataset.kit];
  const paint = () => {
    system = { matches: false, change: () => {} };
    for (const [, script] of page.matchAll(/<script>(.*?)<\/script>/gs)) new Function(script ?? "")();
    return look();
  };

  expect(paint()).toEqual([false, undefined]);
  system.matches = true;
  system.change();
  expect(look()).toEqual([true, undefined]);

  stored.theme.write("light");
  stored.featureFlags.write({ desktop_experience_enabled: true, page_kit_enabled: true });
  expect(paint()).toEqual([false, "page"]);
  system.matches = true;
  system.change();
  expect(look()).toEqual([false, "page"]);
});
