import { expect, test, vi } from "vitest";
import { leaveStorageFree, question, running } from "#tests/data.ts";
import { answerRequests } from "#tests/server.ts";
import { keepActiveTestSession } from "../practice/test-session.ts";
import { stored } from "../storage/stored.ts";
import { tell } from "../tell.ts";
import { freshConversation, listed, type TutorConversation, type TutorMessage } from "./conversations.ts";
import { saveConversations } from "./kept-conversations.ts";
import { smallCopy } from "./photo.ts";
import { activeIn, openTutorDesk, setCurrentDesk, shownLength } from "./tutor-desk.ts";

vi.mock("./photo.ts", () => ({ smallCopy: vi.fn(async (photo) => photo) }));

const said = (
  role: "user" | "assistant",
  content: string,
  timestamp = 0,
  imageUri?: string,
): TutorMessage => ({
  id: `${role}-${timestamp}`,
  role,
  content,
  timestamp,
  ...(imageUri && { imageUri }),
});

const conversation = (id: string, messages: TutorMessage[], more?: Partial<TutorConversation>) => ({
  ...freshConversation(null, 0),
  id,
  messages,
  ...more,
});

const saved = () => stored.tutorConversations.read();
const contents = (id?: string) =>
  saved()
    .find((one) => !id || one.id === id)
    ?.messages.map(({ content }) => content);

function open(subject: string | null = null) {
  const desk = openTutorDesk(subject);
  return {
    desk,
    leave: setCurrentDesk(desk),
    answered: () => vi.waitFor(() => expect(desk.getState().isPending).toBe(false)),
  };
}

test("a question is sent with the conversation so far, and its answer is saved", async () => {
  const calls = answerRequests(() => [200, { reply: "B, because…" }]);
  const { desk, answered } = open("Physics");
  expect(saved()).toEqual([]);
  expect(desk.sendMessage("  ")).toBe(false);
  expect(desk.sendMessage("Why is this not B? Both resistors carry it")).toBe(true);
  expect(desk.sendMessage("Hello?")).toBe(false);
  await answered();
  desk.sendMessage("", "data:image/jpeg;base64,AAAA");
  await answered();
  expect(calls[0]?.body).toEqual({
    message: "Why is this not B? Both resistors carry it",
    subject: "Physics",
    history: [{ role: "assistant", content: expect.stringContaining("**Physics**") }],
  });
  expect(calls[1]?.body).toMatchObject({
    message: "What can you tell me about this image?",
    history: [{}, { role: "user" }, { content: "B, because…" }],
    imageBase64: "data:image/jpeg;base64,AAAA",
  });
  expect(saved()[0]).toMatchObject({ title: "Why is this not B? Both resistors carry it" });
  expect(contents()).toHaveLength(5);
});

function waitInVain() {
  const limit = new AbortController();
  vi.spyOn(AbortSignal, "timeout").mockReturnValueOnce(limit.signal);
  answerRequests(() => new Promise(() => setTimeout(() => limit.abort())));
}

test.each<[string, () => void, string]>([
  ["no connection", () => {}, "I'm having trouble connecting right now"],
  ["no session", () => void answerRequests(() => [401]), "Please sign in to use the AI tutor."],
  ["no reply", () => void answerRequests(() => [503, {}]), "I'm sorry, I couldn't"],
  ["a web page", () => void answerRequests(() => [200, "<html>", "text/html"]), "I'm sorry, I couldn't"],
  ["a refusal with a reply", () => void answerRequests(() => [429, { reply: "Tomorrow" }]), "Tomorrow"],
  ["an answer that doesn't come", waitInVain, "I'm having trouble connecting right now"],
])("after %s the question stays and can be sent again", async (_case, arrange, notice) => {
  arrange();
  const { desk, answered } = open();
  desk.sendMessage("Explain osmosis");
  await answered();
  expect(contents()?.slice(1)).toEqual(["Explain osmosis", expect.stringContaining(notice)]);
  answerRequests(() => [200, { reply: "Water moves." }]);
  desk.regenerate(2);
  await answered();
  expect(contents()?.slice(1)).toEqual(["Explain osmosis", "Water moves."]);
  desk.regenerate(0);
  expect(contents()).toHaveLength(3);
});

test("regenerating an earlier answer sends the six messages before it and none after it", async () => {
  const messages = Array.from({ length: 12 }, (_, at) => said(at % 2 ? "assistant" : "user", `${at}`, at));
  saveConversations([conversation("c", messages)]);
  const calls = answerRequests(() => [200, { reply: "new" }]);
  const { desk, answered } = open();
  desk.regenerate(9);
  await answered();
  expect(calls[0]?.body).toMatchObject({
    message: "8",
    history: [2, 3, 4, 5, 6, 7].map((at) => ({ content: `${at}` })),
  });
  expect(contents()).toEqual(["0", "1", "2", "3", "4", "5", "6", "7", "8", "new"]);
});

test.each<[string, () => void]>([
  ["no connection", () => {}],
  ["no session", () => void answerRequests(() => [401])],
  ["a refusal with a reply", () => void answerRequests(() => [429, { reply: "Tomorrow" }])],
])("with %s, asking again changes nothing in the conversation, and says why", async (_case, arrange) => {
  const told = vi.spyOn(tell, "warning");
  saveConversations([conversation("c", [said("user", "1"), said("assistant", "2"), said("user", "3", 1)])]);
  arrange();
  const { desk, answered } = open();
  desk.regenerate(1);
  expect(shownLength(desk.getState())).toBe(1);
  desk.togglePin(activeIn(desk.getState()) as TutorConversation);
  expect(contents()).toEqual(["1", "2", "3"]);
  await answered();
  expect(contents()).toEqual(["1", "2", "3"]);
  expect(shownLength(desk.getState())).toBeUndefined();
  expect(told).toHaveBeenCalledOnce();
});

test("a regenerated reply replaces the old one and keeps questions asked meanwhile", async () => {
  const answers: ((reply: string) => void)[] = [];
  answerRequests(() => new Promise((done) => answers.push((reply) => done([200, { reply }]))));
  saveConversations([
    conversation("c", [said("user", "1"), said("assistant", "old"), said("user", "cut", 1)]),
  ]);
  const first = open();
  first.desk.regenerate(1);
  first.leave();
  open().desk.sendMessage("since");
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[0]?.("new");
  await first.answered();
  expect(contents()).toEqual(["1", "new", "since"]);
});

test("a late reply is added to its own conversation, unless that was deleted", async () => {
  const answers: ((reply: string) => void)[] = [];
  answerRequests(() => new Promise((done) => answers.push((reply) => done([200, { reply }]))));
  saveConversations([conversation("a", [said("user", "A")]), conversation("b", [said("user", "B")])]);
  const first = open();
  first.desk.sendMessage("a?");
  first.leave();
  const second = open();
  second.desk.choose("b");
  second.desk.sendMessage("b?");
  second.desk.togglePin(second.desk.getState().conversations[1] as TutorConversation);
  second.desk.deleteConversation("b");
  expect(activeIn(second.desk.getState())?.id).toBe("a");
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]?.("to b");
  await second.answered();
  second.leave();
  answers[0]?.("to a");
  await first.answered();
  expect(saved().map(({ id }) => id)).toEqual(["a"]);
  expect(contents("a")).toEqual(["A", "a?", "to a"]);
});

test("deleting another conversation leaves the open one open", () => {
  saveConversations(["a", "b", "c"].map((id) => conversation(id, [])));
  const { desk } = open();
  desk.choose("b");
  desk.deleteConversation("c");
  expect(activeIn(desk.getState())?.id).toBe("b");
});

test("a new conversation comes first, and there is always at least one", () => {
  const { desk } = open();
  desk.newConversation();
  expect(saved()).toHaveLength(2);
  for (const { id } of desk.getState().conversations) desk.deleteConversation(id);
  expect(saved()).toEqual([activeIn(desk.getState())]);
  expect(saved()[0]?.title).toBe("New Conversation");
});

test("40 conversations are kept, and the oldest one without a question goes first", () => {
  const asked = Array.from({ length: 40 }, (_, at) => conversation(`asked ${at}`, [said("user", "Why?")]));
  const idsAfterNew = (known: TutorConversation[]) => {
    stored.tutorConversations.write(known);
    const { desk } = open();
    desk.newConversation();
    return saved().map(({ id }) => (id === activeIn(desk.getState())?.id ? "new" : id));
  };
  const some = asked.slice(0, 38);
  const unused = [conversation("newer", []), conversation("older", [], { pinned: true })];
  expect(idsAfterNew([...unused, ...some])).toEqual(["new", "newer", ...some.map(({ id }) => id)]);
  expect(idsAfterNew(asked)).toEqual(asked.map(({ id }) => id));
});

test("pinned conversations lead the list, and a search looks into what was said", () => {
  const all = [
    conversation("old", [said("user", "Ohm's law")], { updatedAt: 1, pinned: true }),
    conversation("new", [said("user", "x"), said("assistant", "The current in ohms")], { updatedAt: 3 }),
    conversation("other", [said("user", "Osmosis")], { updatedAt: 2 }),
  ];
  const ids = (search: string) => listed(all, search).map(({ id }) => id);
  expect([ids("  "), ids("OHM"), ids(" ohm")]).toEqual([["old", "new", "other"], ["old", "new"], ["new"]]);
});

const photo = `data:image/jpeg;base64,${"A".repeat(300_000)}`;
const photos = (count: number) =>
  Array.from({ length: count }, (_, at) => said("user", `photo ${at}`, at, photo));
const photosKept = () => saved().flatMap(({ messages }) => messages.filter(({ imageUri }) => imageUri));

test("twenty photos don't fill the storage", () => {
  saveConversations([conversation("a", photos(20))]);
  expect(photosKept().map(({ content }) => content)).toEqual(["photo 17", "photo 18", "photo 19"]);
  expect(contents()).toHaveLength(20);
});

test("if space is short, old photos are dropped, but no text", () => {
  leaveStorageFree(400_000);
  saveConversations([conversation("a", photos(3))]);
  expect(photosKept()).toHaveLength(1);
  leaveStorageFree(0);
  saveConversations([conversation("a", [...photos(3), said("user", "And this?", 9)])]);
  expect(contents()?.at(-1)).toBe("And this?");
  stored.tutorConversations.remove();
  leaveStorageFree(10_000);
  saveConversations([conversation("a", photos(3))]);
  expect([contents()?.length, photosKept()]).toEqual([3, []]);
});

test("when a photo is sent, the previous one is replaced by a small copy, also if it is the same", async () => {
  vi.mocked(smallCopy).mockResolvedValueOnce("data:image/jpeg;base64,small");
  saveConversations([conversation("a", [said("user", "Explain number 2", 1, photo)])]);
  const { desk } = open();
  desk.sendMessage("And number 3?", photo);
  await vi.waitFor(() => expect(photosKept()[0]?.imageUri).toBe("data:image/jpeg;base64,small"));
  expect(photosKept()[1]?.imageUri).toHaveLength(photo.length);
});

test("photos are dropped to make room for a running test", () => {
  saveConversations([conversation("a", photos(20))]);
  leaveStorageFree(100);
  expect(keepActiveTestSession(running({ Biology: [question("a", 1)] }))).toBe(true);
  expect(photosKept()).toEqual([]);
});

test("a reply of a megabyte is cut before it is saved", async () => {
  answerRequests(() => [200, { reply: "Osmosis ".repeat(125_000) }]);
  const { desk, answered } = open();
  desk.sendMessage("Explain osmosis");
  await answered();
  expect(contents()?.at(-1)).toMatch(/^Osmosis .{20000,40000}…$/);
});
