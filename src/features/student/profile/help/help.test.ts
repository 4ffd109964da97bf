/*
 * Importing the page module builds the page in the document, so the search can be tested through
 * what is visible.
 */
import { getByRole, getByText, queryByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";

test("a search shows the matching questions, or says that there are none", async () => {
  await import("./help.ts");
  const search = getByRole(document.body, "searchbox");
  await userEvent.type(search, "PASSWORD");
  expect(queryByText(document.body, "Can I use the app offline?")).toBeNull();
  expect(getByText(document.body, "How do I reset my password?")).toBeVisible();
  // Typing adds to the field, so the search is now for "PASSWORDzzz".
  await userEvent.type(search, "zzz");
  expect(getByText(document.body, "No matching questions. Try the feedback form.")).toBeVisible();
});
