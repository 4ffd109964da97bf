import { expect, test } from "vitest";
import * as z from "zod/mini";
import { emptyBody, get, inData, list, maybe, post } from "#common/api/endpoint.ts";
import { answerRequests } from "#tests/server.ts";
import { isSignedIn, saveSession } from "../session/session.ts";
import { call } from "./call.ts";

const message = z.object({ id: z.string(), text: maybe(z.string(), "") });
const tickets = {
  messages: get("/tickets/:id/messages", {
    quiet: true,
    query: z.object({ before: z.optional(z.string()) }),
    response: z.object({ messages: list(message) }),
  }),
  reply: post("/tickets/:id/messages", { body: z.object({ text: z.string() }) }),
  reopen: post("/tickets/reopen", { body: emptyBody }),
  picture: get("/tickets/:id/picture", { response: "blob" }),
  summary: get("/tickets/summary", { response: inData(z.object({ open: z.number() })) }),
};

test("an endpoint fills in its path, sends its request type and returns its response type", async () => {
  const calls = answerRequests(({ method }) =>
    method === "POST" ? [204] : [200, { messages: [{ id: "a", by: "Ada" }, { id: 2 }, null], more: true }],
  );
  expect(await call(tickets.messages, { params: { id: "4/5" }, query: { before: "x + y" } })).toEqual({
    messages: [{ id: "a", text: "" }],
  });
  await call(tickets.reply, { params: { id: "6" }, body: { text: "Thank you" } });
  expect(calls.map(({ method, path, body }) => [method, path, body])).toEqual([
    ["GET", "/tickets/4%2F5/messages?before=x%20%2B%20y", undefined],
    ["POST", "/tickets/6/messages", { text: "Thank you" }],
  ]);
});

test("binary responses and unwrapped data are returned unchanged", async () => {
  answerRequests(({ path }) =>
    path === "/tickets/summary" ? [200, { data: { open: 2 } }] : [200, "PNG", "image/png"],
  );
  const picture = await call(tickets.picture, { params: { id: "6" } });
  expect([picture.type, picture.size]).toEqual(["image/png", 3]);
  expect(await call(tickets.summary)).toEqual({ open: 2 });
});

test("a response of the wrong shape is rejected", async () => {
  answerRequests(() => [200, ["something", "else"]]);
  await expect(call(tickets.summary)).rejects.toMatchObject({ name: "ApiError", status: 0 });
});

test("a background call never signs the student out", async () => {
  saveSession("token", "refresh");
  answerRequests(() => [401, { code: "SESSION_REVOKED" }]);
  await expect(call(tickets.messages, { params: { id: "6" } })).rejects.toMatchObject({ status: 401 });
  expect(isSignedIn()).toBe(true);
  await expect(call(tickets.picture, { params: { id: "6" } })).rejects.toMatchObject({ status: 401 });
  expect(isSignedIn()).toBe(false);
});

// This function never runs. Each of its calls has a mistake that the compiler must report.
void (() => {
  // @ts-expect-error: the ticket's id is missing.
  call(tickets.messages);
  // @ts-expect-error: the body is missing.
  call(tickets.reply, { params: { id: "6" } });
  // @ts-expect-error: the body is missing, which is required even if it is empty.
  call(tickets.reopen);
  // @ts-expect-error: this endpoint accepts no body.
  call(tickets.summary, { body: {} });
  // @ts-expect-error: the body has no field "txt".
  call(tickets.reply, { params: { id: "6" }, body: { text: "", txt: "" } });
});
