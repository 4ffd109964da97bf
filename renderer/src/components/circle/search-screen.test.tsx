import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { COMMUNITY_ORIGIN } from "#common/settings.ts";
import { post } from "#tests/circle.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { CircleSearchScreen } from "./search-screen.tsx";

const field = () => screen.getByRole("searchbox", { name: "Search Circle" });

test("a slow response to an earlier search never replaces a later one", async () => {
  let answerFirst = () => {};
  const calls = answerRequests(async ({ path }) => {
    const text = path.split("q=")[1] ?? "";
    if (text === "io") await new Promise<void>((resolve) => (answerFirst = resolve));
    return [200, { posts: [post(text)] }];
  });
  renderPage(<CircleSearchScreen />);
  expect(field()).toHaveFocus();
  await userEvent.type(field(), " io");
  await waitFor(() => expect(calls).toHaveLength(1));
  await userEvent.type(field(), "n");
  expect(await screen.findByText("Post ion")).toBeVisible();
  answerFirst();
  await userEvent.type(field(), " ");
  expect(screen.queryByText("Post io")).toBeNull();
  expect(screen.getByText("Post ion")).toBeVisible();
});

test("a failed search can be tried again, and a single letter searches for nothing", async () => {
  let status = 500;
  const calls = answerRequests(() => [status, {}]);
  renderPage(<CircleSearchScreen />);
  await userEvent.type(field(), "ion");
  expect(await screen.findByText("Circle didn't load")).toBeVisible();
  status = 200;
  await userEvent.click(screen.getByRole("button", { name: "Try again" }));
  expect(await screen.findByText("Nothing found for “ion”")).toBeVisible();
  await userEvent.type(field(), "{Backspace}{Backspace}");
  await waitFor(() => expect(screen.queryByText(/Nothing found/)).toBeNull());
  expect(calls).toHaveLength(2);
});

test("a pasted invitation link opens; any other link is searched as text", async () => {
  const calls = answerRequests(() => [200, {}]);
  const { address } = renderPage(<CircleSearchScreen />);
  const paste = async (link: string) => {
    await userEvent.click(field());
    await userEvent.paste(`Join us: ${COMMUNITY_ORIGIN}${link} \u{1f600}`);
  };
  await paste("/admin");
  expect(await screen.findByText(/^Nothing found for “Join us/)).toBeVisible();
  await userEvent.clear(field());
  await paste("/join/AB12CD34");
  await waitFor(() => expect(address()).toBe("/circle/join/?code=AB12CD34"));
  expect(field()).toHaveValue("");
  expect(calls).toHaveLength(1);
});
