import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test } from "vitest";
import { NO_SUPPORT_TEAM, TRIAL_FLAG } from "#common/trial.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { Toaster } from "~/components/toaster.tsx";
import { saveSession } from "~/lib/session/session.ts";
import { stored } from "~/lib/storage/stored.ts";
import { NewTicketScreen } from "./new-ticket-screen.tsx";
import { TicketScreen } from "./ticket-screen.tsx";
import { TicketsScreen } from "./tickets-screen.tsx";

const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));

beforeEach(() => saveSession("token", "refresh", undefined, { id: "ada" }));

test("a ticket is sent, and the student is told which attachments failed", async () => {
  const calls = answerRequests(({ path, body }) => {
    if (path === "/support/categories") return [200, { categories: [{ id: 7, name: "Downloads" }] }];
    if (path === "/support/tickets") return [200, { success: true, ticket: { id: 12 } }];
    return [(body as { filename: string }).filename === "screen.png" ? 413 : 200];
  });
  const { address } = renderPage(
    <>
      <NewTicketScreen />
      <Toaster />
    </>,
  );
  await press("Submit Ticket");
  expect(screen.getByLabelText("Subject")).toHaveAccessibleDescription(
    "Please fill in both a subject and details.",
  );
  await userEvent.click(await screen.findByRole("button", { name: "Downloads" }));
  await press("Downloads");
  await userEvent.type(screen.getByLabelText("Subject"), " Slow ");
  await userEvent.type(screen.getByLabelText("Details"), "Since today{Enter}");
  const files = [
    new File(["x"], "screen.png", { type: "image/png" }),
    new File(["x"], "notes.txt", { type: "text/plain" }),
    new File(["x"], "wrong.txt", { type: "text/plain" }),
  ];
  for (const file of files) {
    await userEvent.upload(screen.getByLabelText("Attach screenshot or file", { selector: "input" }), file);
  }
  await press("Remove wrong.txt");
  await press("Submit Ticket");

  await waitFor(() => expect(address()).toBe("/ticket?id=12"));
  expect(await screen.findByText("Your ticket was sent, but without screen.png.")).toBeVisible();
  const sent = calls.filter(({ method }) => method === "POST");
  expect(sent[0]?.body).toMatchObject({
    subject: "Slow",
    message: "Since today",
    categoryId: null,
    appVersion: "1.0.0",
  });
  expect(sent.slice(1).map(({ body }) => body)).toEqual([
    { filename: "screen.png", data: "data:image/png;base64,eA==", mimeType: "image/png" },
    { filename: "notes.txt", data: "data:text/plain;base64,eA==", mimeType: "text/plain" },
  ]);
});

test.each([
  ["refused", [200, { success: false }], "Failed to submit ticket"],
  [
    "refused with a reason",
    [400, { success: false, error: "Too many tickets today." }],
    "Too many tickets today.",
  ],
  ["answered with a text", [200, "Busy", "text/plain"], /^Vazuzevu's answer could not be read/],
  ["answered with a web page", [200, "<p>Log in", "text/html"], /^Vazuzevu's answer could not be read/],
  ["answered with broken JSON", [200, "{"], /^Vazuzevu's answer could not be read/],
] as const)("a ticket that is %s stays in the form", async (_how, answer, message) => {
  answerRequests(() => answer);
  renderPage(<NewTicketScreen />);
  await userEvent.type(screen.getByLabelText("Subject"), "Slow");
  await userEvent.type(screen.getByLabelText("Details"), "Very");
  await press("Submit Ticket");
  expect(await screen.findByText(message)).toBeVisible();
  expect(screen.getByLabelText("Subject")).toHaveValue("Slow");
  expect(screen.getByRole("button", { name: "Submit Ticket" })).toBeEnabled();
});

test("an unsent ticket is there again at the next visit, until it is sent", async () => {
  answerRequests(({ path }) => [
    200,
    path.endsWith("/categories") ? {} : { success: true, ticket: { id: 12 } },
  ]);
  const { unmount } = renderPage(<NewTicketScreen />);
  await userEvent.type(screen.getByLabelText("Subject"), "Slow");
  unmount();
  const { address } = renderPage(<NewTicketScreen />);
  expect(screen.getByLabelText("Subject")).toHaveValue("Slow");
  await userEvent.type(screen.getByLabelText("Details"), "Very");
  await press("Submit Ticket");
  await waitFor(() => expect(address()).toBe("/ticket?id=12"));
  expect(screen.getByLabelText("Subject")).toHaveValue("");
});

test("in a trial, a student reads whom to ask before writing a ticket that nobody would read", () => {
  stored.featureFlags.write({ [TRIAL_FLAG]: true });
  renderPage(<NewTicketScreen />);
  expect(screen.getByText(NO_SUPPORT_TEAM)).toBeVisible();
  expect(screen.queryByRole("textbox")).toBeNull();
});

test("if the tickets can't be loaded, the student is reassured and can try again", async () => {
  let isDown = true;
  const ticket = { id: "a", ticket_number: "VZ-1", status: "pending", subject: "Slow", updated_at: "" };
  answerRequests(() =>
    isDown ? [500, { error: "Maintenance" }] : [200, { success: true, tickets: [ticket] }],
  );
  renderPage(<TicketsScreen />);
  expect(
    await screen.findByText("Maintenance. Your tickets are safe — this only failed to fetch them."),
  ).toBeVisible();
  isDown = false;
  await press("Try again");
  expect(await screen.findByRole("link", { name: /VZ-1 pending\s*Slow\s*General/ })).toHaveAttribute(
    "href",
    "/ticket?id=a",
  );
});

test("a student whose session has expired is asked to sign in", async () => {
  answerRequests(() => [403]);
  renderPage(<TicketsScreen />);
  expect(await screen.findByRole("heading", { name: "Sign in to see your tickets" })).toBeVisible();
});

test("a reply that couldn't be sent stays in its field", async () => {
  let isConfirmed = false;
  const messages = [{ sender_type: "admin", body: "Is it better now?", created_at: "2026-12-01T10:00:00Z" }];
  const calls = answerRequests(({ method }) => {
    if (method === "POST") return [200, { success: isConfirmed }];
    return [200, { success: true, ticket: { id: "a", status: "waiting_for_user" }, messages, tickets: [] }];
  });
  renderPage(<TicketScreen />, { path: "/ticket?id=a" });
  expect(await screen.findByText(/^Vazuzevu Support/)).toBeVisible();
  const field = screen.getByLabelText("Your reply");
  await userEvent.type(field, " Yes ");
  await press("Send Reply");
  expect(await screen.findByText(/^Failed to send reply/)).toBeVisible();
  expect(field).toHaveValue(" Yes ");
  isConfirmed = true;
  await press("Send Reply");
  await waitFor(() => expect(field).toHaveValue(""));
  expect(calls.find(({ method }) => method === "POST")?.body).toEqual({ body: "Yes" });
});

test("a ticket that failed to load can be loaded again", async () => {
  let isDown = true;
  answerRequests(() =>
    isDown
      ? [500]
      : [200, { success: true, ticket: { id: "a", status: "open", subject: "Slow" }, tickets: [] }],
  );
  renderPage(<TicketScreen />, { path: "/ticket?id=a" });
  expect(await screen.findByText("Could not load ticket — check your connection.")).toBeVisible();
  isDown = false;
  await press("Try again");
  expect(await screen.findByRole("heading", { name: "Slow" })).toBeVisible();
});

test("a closed ticket can be rated once and reopened", async () => {
  let status = "resolved";
  answerRequests(({ path }) => {
    if (path.endsWith("/rate")) return [500];
    if (path.endsWith("/reopen")) status = "open";
    return [200, { success: true, ticket: { id: "a", status }, tickets: [] }];
  });
  renderPage(<TicketScreen />, { path: "/ticket?id=a" });
  await userEvent.click(await screen.findByRole("button", { name: "4 stars" }));
  expect(await screen.findByText("Thanks for your feedback!")).toBeVisible();
  expect(screen.queryByRole("button", { name: "4 stars" })).toBeNull();
  await press(/Reopen ticket/);
  expect(await screen.findByLabelText("Your reply")).toBeVisible();
});
