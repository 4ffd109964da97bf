import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { LoginScreen } from "./login-screen.tsx";

test("what is missing is said under its field until it is typed, and nothing is sent", async () => {
  const calls = answerRequests(() => [200]);
  renderPage(<LoginScreen />);
  await userEvent.click(screen.getByRole("button", { name: "Sign in" }));
  const email = screen.getByLabelText("Email address");
  expect(email).toHaveAccessibleDescription("Enter your email address.");
  expect(screen.getByLabelText("Password")).toHaveAccessibleDescription("Enter your password.");
  expect(email).toHaveFocus();

  await userEvent.type(email, "amara");
  expect(email).not.toHaveAccessibleDescription();
  await userEvent.click(screen.getByRole("button", { name: "Sign in" }));
  expect(email).toHaveAccessibleDescription(/^That is no email address yet/);
  expect(calls).toEqual([]);
});
