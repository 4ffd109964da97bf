import {
  findByLabelText,
  findByRole,
  findByText,
  getByLabelText,
  getByRole,
  queryByRole,
  queryByText,
} from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { saveSession } from "~/lib/session/session.ts";

const page = document.body;
const press = async (name: string | RegExp) => userEvent.click(await findByRole(page, "button", { name }));

beforeEach(() => {
  page.replaceChildren();
  vi.resetModules();
  saveSession("token", "refresh", undefined, { id: "ada", email: "ada@example.com" });
  history.replaceState(null, "", "?id=a");
});

test("the student is thanked only after the rating was sent, and can reply to a reopened ticket", async () => {
  let [status, ratingStatus] = ["resolved", 500];
  const calls = answerRequests(({ path }) => {
    if (path.endsWith("/rate")) return [ratingStatus];
    if (path.endsWith("/reopen")) status = "open";
    return [200, { success: true, ticket: { id: "a", status } }];
  });
  await import("./ticket.ts");
  await press("3 stars");
  await vi.waitFor(() => expect(calls.at(-1)?.body).toEqual({ rating: 3 }));
  expect(page.querySelectorAll(".i-star-filled")).toHaveLength(3);
  expect(queryByText(page, "Thanks for your feedback!")).toBeNull();
  ratingStatus = 200;
  await press("4 stars");
  expect(await findByText(page, "Thanks for your feedback!")).toBeVisible();
  await press(/Reopen ticket/);
  expect(await findByRole(page, "textbox", { name: "Your reply" })).toBeVisible();
});

test("a reply that isn't confirmed stays in its field", async () => {
  let isConfirmed = false;
  const calls = answerRequests(({ method }) =>
    method === "POST" ? [200, { success: isConfirmed }] : [200, { success: true, ticket: { id: "a" } }],
  );
  await import("./ticket.ts");
  const field = await findByRole(page, "textbox", { name: "Your reply" });
  await userEvent.type(field, " Yes ");
  await press("Send Reply");
  expect(await findByText(page, /^Failed to send reply/)).toBeVisible();
  await press("OK");
  expect(field).toHaveValue(" Yes ");
  isConfirmed = true;
  await press("Send Reply");
  await vi.waitFor(() => expect(field).toHaveValue(""));
  expect(calls.find(({ method }) => method === "POST")?.body).toEqual({ body: "Yes" });
});

test("a new ticket is sent without a deselected category, and the student learns which files are missing", async () => {
  const calls = answerRequests(({ path, body }) => {
    if (path.endsWith("/categories")) return [200, { categories: [{ id: 7, name: "Downloads" }] }];
    if (path.endsWith("/attachments"))
      return [(body as { filename: string }).filename === "b.txt" ? 413 : 200];
    return [200, { success: true, ticket: { id: 12 } }];
  });
  await import("./new-ticket.ts");
  await press("Downloads");
  await press("Downloads");
  await userEvent.type(getByRole(page, "textbox", { name: "Subject" }), " Slow {Enter}");
  expect(getByRole(page, "alert")).toHaveTextContent("Please fill in both a subject and details.");
  await userEvent.type(getByRole(page, "textbox", { name: "Details" }), "Very");
  const picker = getByLabelText(page, "Attach screenshot or file", { selector: "input" });
  const text = (name: string) => new File(["x"], name, { type: "text/plain" });
  await userEvent.upload(picker, text("wrong.txt"));
  await userEvent.upload(picker, ["a.txt", "b.txt", "c.txt"].map(text));
  await press("Remove wrong.txt");
  await press("Submit Ticket");
  expect(await findByText(page, "Your ticket was sent, but without b.txt.")).toBeVisible();
  const [ticket, ...files] = calls.filter(({ method }) => method === "POST").map(({ body }) => body);
  expect(ticket).toMatchObject({ subject: "Slow", message: "Very", categoryId: null });
  expect(files).toMatchObject(["a.txt", "b.txt", "c.txt"].map((filename) => ({ filename })));
});

test("a student whose session has ended signs in over the page and sends the text that they typed", async () => {
  let isSignedOut = true;
  const calls = answerRequests(({ path }) => {
    if (path.endsWith("/categories")) return [200];
    if (path === "/auth/login") isSignedOut = false;
    if (path === "/auth/login") return [200, { accessToken: "new", user: { id: "ada" } }];
    return isSignedOut ? [401] : [200, { success: true, ticket: { id: 12 } }];
  });
  await import("../../../../core/begin.ts");
  await import("../../../../shared/components/layout/Sidebar.ts");
  page.append(document.createElement("app-sidebar"));
  await import("./new-ticket.ts");
  await userEvent.type(getByRole(page, "textbox", { name: "Subject" }), "Slow");
  await userEvent.type(getByRole(page, "textbox", { name: "Details" }), "Very");
  await press("Submit Ticket");
  expect(await findByRole(page, "alert")).toHaveTextContent("Please sign in again to continue.");
  await press("Sign in");
  await userEvent.type(await findByLabelText(page, "Password"), "blue-biro{Enter}");
  await vi.waitFor(() => expect(queryByRole(page, "button", { name: "Sign in" })).toBeNull());
  await press("Submit Ticket");
  await vi.waitFor(() => expect(calls.at(-1)?.body).toMatchObject({ subject: "Slow", message: "Very" }));
});

test.each([
  ["no tickets", [200, { success: true, tickets: [] }], "No tickets yet"],
  ["a refusal", [200, { success: false }], "Could not load tickets — check your connection."],
] as const)("the list says so when it meets %s", async (_case, answer, text) => {
  answerRequests(() => answer);
  await import("./tickets.ts");
  expect(await findByText(page, text)).toBeVisible();
});
