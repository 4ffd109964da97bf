import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { CircleMeScreen } from "./people/me-screen.tsx";
import { CircleWelcomeScreen } from "./welcome-screen.tsx";

const join = () => screen.getByRole("button", { name: "Join Circle" });

test("an error keeps the typed text and says what is wrong; success opens Circle", async () => {
  const taken = "Somebody has this username already.";
  const answers = [[409, { error: taken }], [200]] as const;
  let tries = 0;
  const calls = answerRequests(({ method }) =>
    method === "GET" ? [200, { prefill: { exam_track: "JAMB" } }] : (answers[tries++] ?? [200]),
  );
  const { address } = renderPage(<CircleWelcomeScreen />, { path: "/circle/welcome/" });
  await userEvent.type(await screen.findByRole("textbox", { name: "Username" }), "ada_1");
  await userEvent.type(screen.getByRole("textbox", { name: "Year you were born" }), "born 2009!");
  await userEvent.click(screen.getByRole("radio", { name: "JAMB" }));
  expect(join()).toBeDisabled();
  await userEvent.click(screen.getByRole("checkbox"));
  await userEvent.click(join());
  expect(await screen.findByRole("alert")).toHaveTextContent(taken);
  expect(screen.getByRole("textbox", { name: "Username" })).toHaveValue("ada_1");
  await userEvent.click(join());
  await waitFor(() => expect(address()).toBe("/circle/"));
  expect(calls.at(-1)?.body).toMatchObject({ username: "ada_1", birthYear: 2009, examTrack: null });
});

test("if the response to joining is lost, the student still gets into Circle", async () => {
  let onboarded = false;
  answerRequests(({ method }) => {
    if (method === "GET") return [200, { onboarded, prefill: {}, birthYearKnown: true }];
    onboarded = true;
    throw new TypeError("The line is dead.");
  });
  renderPage(<CircleWelcomeScreen />);
  await userEvent.type(await screen.findByRole("textbox", { name: "Username" }), "ada_1");
  await userEvent.click(screen.getByRole("checkbox"));
  await userEvent.click(join());
  expect(await screen.findByText("You are already in Circle")).toBeVisible();
});

test.each([
  [{ onboarded: true, profile: { username: "ada_1" } }, "/circle/person/?u=ada_1"],
  [{ onboarded: false }, "/circle/welcome/"],
])('for a student with %j, "My profile" opens %s', async (me, page) => {
  answerRequests(() => [200, { prefill: {}, ...me }]);
  const { address } = renderPage(<CircleMeScreen />, { path: "/circle/me/" });
  await waitFor(() => expect(address()).toBe(page));
});
