import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { speak, stopSpeech } from "~/lib/speech/speech.ts";
import { stored } from "~/lib/storage/stored.ts";
import { TutorScreen } from "./tutor-screen.tsx";

vi.mock("~/lib/tutor/photo.ts", () => ({ questionPhoto: async () => "data:image/jpeg;base64,AAAA" }));
vi.mock("~/lib/speech/speech.ts", () => ({ speak: vi.fn(), stopSpeech: vi.fn() }));

const open = (path = "/ai-tutor") => renderPage(<TutorScreen />, { path });
const field = () => screen.getByRole("textbox", { name: "Ask me anything" });
const press = (name: string) => userEvent.click(screen.getAllByRole("button", { name })[0] as HTMLElement);

test("a question from another page is prefilled; Enter sends it, Shift+Enter adds a line", async () => {
  const calls = answerRequests(() => [200, { reply: "**B** is right." }]);
  open("/ai-tutor?subject=Physics&seed=Why%20B%3F");
  expect(field()).toHaveValue("Why B?");
  await userEvent.type(field(), "{Shift>}{Enter}{/Shift}Not A?{Enter}");
  expect(field()).toHaveValue("");
  expect((await screen.findByText("B")).tagName).toBe("STRONG");
  expect(calls.map(({ body }) => body)).toMatchObject([{ message: "Why B?\nNot A?", subject: "Physics" }]);
});

test("an unsent question is there again, and one from another page doesn't return with Back", async () => {
  const { unmount, address } = open("/ai-tutor?subject=Physics&seed=Why");
  expect(address()).toBe("/ai-tutor?subject=Physics");
  await userEvent.type(field(), " not?");
  unmount();
  open();
  expect(field()).toHaveValue("Why not?");
});

test("a photo is sent with one question, not with the next one", async () => {
  const calls = answerRequests(() => [200, { reply: "It is a cell." }]);
  const { container } = open();
  const picker = container.querySelector("input[type=file]") as HTMLElement;
  await userEvent.upload(picker, new File(["x"], "cell.png", { type: "image/png" }));
  await screen.findByAltText("attachment preview");
  for (const question of ["What is this?", "Why?"]) {
    await userEvent.type(field(), `${question}{Enter}`);
    await waitFor(() => expect(screen.getAllByText("It is a cell.")).toHaveLength(calls.length));
  }
  expect(calls.map(({ body }) => "imageBase64" in (body as object))).toEqual([true, false]);
});

test("a suggested question is prefilled, not sent", async () => {
  open();
  await press("What is BODMAS?");
  expect(field()).toHaveValue("What is BODMAS?");
  expect(field()).toHaveFocus();
  expect(stored.tutorConversations.read()).toEqual([]);
});

test("pressing a rating again removes it, and the other rating replaces it", async () => {
  open();
  const ratings = [];
  for (const name of ["Good response", "Good response", "Good response", "Poor response"]) {
    await press(name);
    ratings.push(stored.tutorRatings.read()["0"]);
  }
  expect(ratings).toEqual(["like", undefined, "like", "dislike"]);
});

test("a reply is read aloud until it ends, is stopped or is left", async () => {
  vi.clearAllMocks();
  open();
  await press("Read aloud");
  expect(speak).toHaveBeenCalledWith(
    expect.stringMatching(/^Hello!/),
    expect.objectContaining({ feature: "ai_tutor" }),
  );
  await press("Stop reading");
  expect(stopSpeech).toHaveBeenCalledTimes(1);
  await press("Read aloud");
  await press("New Conversation");
  expect(stopSpeech).toHaveBeenCalledTimes(2);
});

test("deleting a conversation asks for confirmation", async () => {
  open();
  await press("New Conversation");
  const rows = () => within(screen.getByRole("list", { name: "Conversations" })).getAllByRole("listitem");
  expect(rows()).toHaveLength(2);
  await press("Delete New Conversation");
  await press("Cancel");
  expect(rows()).toHaveLength(2);
  await press("Delete New Conversation");
  await press("Delete conversation");
  expect(rows()).toHaveLength(1);
});

test("in a narrow window the conversations open in a sheet, which closes after a choice", async () => {
  open();
  const sheet = () => screen.queryByRole("dialog", { name: "Conversations" });
  const pressInSheet = (name: string) =>
    userEvent.click(within(sheet() as HTMLElement).getByRole("button", { name }));
  await userEvent.type(field(), "What is BODMAS?{Enter}");
  await press("Conversations");
  await pressInSheet("New Conversation");
  expect(sheet()).toBeNull();
  expect(screen.getByRole("heading", { level: 1 })).toHaveTextContent("New Conversation");
  await press("Conversations");
  await pressInSheet("What is BODMAS?");
  expect(sheet()).toBeNull();
  expect(screen.getByRole("heading", { level: 1 })).toHaveTextContent("What is BODMAS?");
});
