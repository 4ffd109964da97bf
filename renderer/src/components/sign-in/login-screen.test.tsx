import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { LoginScreen } from "./login-screen.tsx";
import { RegisterScreen } from "./register-screen.tsx";

test("a missing value is reported below its field until it is typed, and nothing is sent", async () => {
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

test.each([
  ["Sign in", <LoginScreen key="login" />],
  ["Create account", <RegisterScreen key="register" />],
])("after a server error the student can press %s again", async (name, page) => {
  const calls = answerRequests(() => [400, { error: "Not today." }]);
  renderPage(page);
  const fullName = screen.queryByLabelText("Full name");
  if (fullName) await userEvent.type(fullName, "Amara Obi");
  await userEvent.type(screen.getByLabelText("Email address"), "amara@example.com");
  await userEvent.type(screen.getByLabelText("Password"), "blue-biro");
  for (const tries of [1, 2]) {
    await userEvent.click(await screen.findByRole("button", { name }));
    expect(await screen.findByText("Not today.")).toBeVisible();
    expect(calls).toHaveLength(tries);
  }
});
