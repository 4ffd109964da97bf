import { findByText, getByLabelText, getByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";
import { answerRequests } from "#tests/server.ts";

const page = document.body;

test("an account needs two equal passwords that are long enough, and then has to verify its address", async () => {
  const answers = [[409, { error: "This address has an account." }], [200]] as const;
  const calls = answerRequests(() => answers[calls.length - 1] ?? [500]);
  await import("./register.ts");
  const type = async (label: string, text: string) => {
    const field = getByLabelText(page, label);
    await userEvent.clear(field);
    await userEvent.type(field, text);
  };
  const create = () => userEvent.click(getByRole(page, "button", { name: "Create Account" }));

  await type("Full Name", " Ada Obi ");
  await type("Email Address", "ada@example.com");
  await type("Password", "7 signs");
  await type("Confirm Password", "7 sign");
  await create();
  expect(await findByText(page, "Passwords do not match.")).toBeVisible();
  await type("Confirm Password", "7 signs");
  await create();
  expect(await findByText(page, "Password must be at least 8 characters.")).toBeVisible();
  expect(calls).toEqual([]);

  await type("Password", "8 signs!");
  await type("Confirm Password", "8 signs!");
  await create();
  expect(await findByText(page, "This address has an account.")).toBeVisible();
  await type("Email Address", "ada.obi@example.com");
  await create();
  expect(await findByText(page, "Check Your Email")).toBeVisible();
  expect(calls.at(-1)?.body).toEqual({
    email: "ada.obi@example.com",
    password: "8 signs!",
    fullName: "Ada Obi",
  });
  expect(localStorage.getItem("vazuzevu_token")).toBeNull();
});
