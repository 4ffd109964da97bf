/*
 * Drives the whole tutor page through its DOM, with faked server answers and real stored
 * conversations. Importing ai-tutor.ts reads the storage and draws the page at once, so each test
 * prepares its data, and the server if it needs one, before the import.
 */
import { findByText, getAllByRole, getByLabelText, getByRole, queryByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import type { TutorMessage } from "~/lib/tutor/conversations.ts";

// Replaces the scaling of pictures with a fixed result that the test can look for in the request.
vi.mock("~/lib/picture.ts", () => ({ pictureFrom: async () => "data:image/jpeg;base64,c21hbGw=" }));

const page = document.body;
const press = (name: string | RegExp) => userEvent.click(getByRole(page, "button", { name }));
const field = () => getByRole(page, "textbox", { name: "Ask anything" });
/**
 * The timestamp also serves as the id, so messages of one test need different timestamps.
 */
const said = (role: TutorMessage["role"], content: string, timestamp: number) =>
  ({ id: `${timestamp}`, role, content, timestamp }) satisfies TutorMessage;
const kept = () => stored.tutorConversations.read()[0]?.messages.map(({ content }) => content);

beforeEach(() => {
  page.replaceChildren();
  // Without this, a second import would return the loaded module and draw nothing.
  vi.resetModules();
});

test("a photo is scaled down before it is sent and stored, and other files are ignored", async () => {
  const calls = answerRequests(() => [200, { reply: "A cell." }]);
  await import("./ai-tutor.ts");
  const picker = getByLabelText(page, "Attach image", { selector: "input" });
  // `applyAccept: false` lets the text file past the picker's filter, so that the composer's own
  // check of the type is tested.
  await userEvent.upload(picker, new File(["x"], "a.txt", { type: "text/plain" }), { applyAccept: false });
  expect(getByRole(page, "button", { name: "Send" })).toBeDisabled();
  await userEvent.upload(picker, new File(["x".repeat(9000)], "cell.png", { type: "image/png" }));
  expect(await findByText(page, "Image attached")).toBeVisible();
  await press("Send");
  expect(await findByText(page, "A cell.")).toBeVisible();
  // The photo was sent without words, so a standard question takes their place and also becomes
  // the title.
  expect(calls[0]?.body).toMatchObject({
    message: "What can you tell me about this image?",
    imageBase64: "data:image/jpeg;base64,c21hbGw=",
  });
  expect(getByRole(page, "heading", { level: 1 })).toHaveTextContent(
    "What can you tell me about this image?",
  );
});

test("the single conversation of older versions becomes the first of several", async () => {
  // Two messages are needed, as the page doesn't take over a list of one.
  stored.olderTutorMessages.write([said("assistant", "Hello", 1), said("user", "Why is the sky blue?", 2)]);
  await import("./ai-tutor.ts");
  expect(getByRole(page, "heading", { level: 1 })).toHaveTextContent("Why is the sky blue?");
  await press("Clear this conversation");
  expect(getByRole(page, "heading", { level: 1 })).toHaveTextContent("New Conversation");
  await press("What is BODMAS?");
  expect(field()).toHaveValue("What is BODMAS?");
  expect(field()).toHaveFocus();
});

test("a reply that is being regenerated stays stored until the new one has arrived", async () => {
  // Lets the test decide when the server answers, so that it can look at the page and the storage
  // while the reply is pending.
  let answer = (_reply: string) => {};
  answerRequests(
    () =>
      new Promise((done) => {
        answer = (reply) => done([200, { reply }]);
      }),
  );
  stored.olderTutorMessages.write([said("user", "Why?", 1), said("assistant", "Old", 2)]);
  await import("./ai-tutor.ts");
  // Leaving the old conversation and coming back puts a second one into the storage, which the
  // regeneration must not touch.
  await press("New Conversation");
  await userEvent.click(getAllByRole(page, "button", { name: "Why?" })[0] as HTMLElement);
  await press("Regenerate");
  // The old reply is gone from the page, while the storage still has both messages.
  expect(queryByText(page, "Old")).toBeNull();
  const whys = () => stored.tutorConversations.read().find(({ title }) => title === "Why?")?.messages;
  expect(whys()).toHaveLength(2);
  answer("<b>New</b>");
  // The reply's tags must appear as text and not become elements.
  expect(await findByText(page, "<b>New</b>")).toBeVisible();
  expect(whys()?.map(({ content }) => content)).toEqual(["Why?", "<b>New</b>"]);
  expect(kept()).toHaveLength(1);
});

test("any response without a reply is answered in the same way", async () => {
  // The body is valid JSON but has no `reply`, so the student must see the general apology.
  answerRequests(() => [401, { error: "No token" }]);
  await import("./ai-tutor.ts");
  await userEvent.type(field(), "Why?{Enter}");
  const answer = "I'm sorry, I couldn't generate a response. Please try again.";
  expect(await findByText(page, answer)).toBeVisible();
});

test("only one reply is read aloud at a time, even if the previous one reports its end late", async () => {
  const spoken: SpeechSynthesisUtterance[] = [];
  // Only collects the utterances. They don't end by themselves; the test calls `onend` by hand.
  vi.stubGlobal("speechSynthesis", { cancel: () => {}, speak: (words: never) => spoken.push(words) });
  vi.stubGlobal(
    "SpeechSynthesisUtterance",
    class {
      constructor(readonly text: string) {}
    },
  );
  stored.olderTutorMessages.write([said("assistant", "**One**", 1), said("assistant", "Two", 2)]);
  await import("./ai-tutor.ts");
  const speakers = () => getAllByRole(page, "button", { name: /^(Read aloud|Stop reading)$/ });
  const states = () => speakers().map(({ title }) => title);
  await userEvent.click(speakers()[0] as HTMLElement);
  await userEvent.click(speakers()[1] as HTMLElement);
  // The first utterance ends after the second has started. This must not reset the second button.
  spoken[0]?.onend?.({} as never);
  expect(spoken.map(({ text }) => text)).toEqual(["One", "Two"]);
  expect(states()).toEqual(["Read aloud", "Stop reading"]);
  // Pressing the button of the reply being read stops it.
  await userEvent.click(speakers()[1] as HTMLElement);
  expect(states()).toEqual(["Read aloud", "Read aloud"]);
});
