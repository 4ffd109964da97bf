import { expect, test } from "vitest";
import type { Account } from "./accounts.ts";
import { openBackend } from "./backend.ts";
import { STUDENT } from "./seed.ts";
import { localApi } from "./server.ts";

test("two computers of a student share answers and lesson progress", async () => {
  const backend = openBackend();
  const api = localApi(backend);
  const { accessToken } = backend.sessions.start(backend.accounts.byEmail(STUDENT.email) as Account);
  const call = async (method: string, path: string, body?: object) => {
    const headers = { "Content-Type": "application/json", Authorization: `Bearer ${accessToken}` };
    const answer = await api.request(`/api/me/learning${path}`, {
      method,
      headers,
      body: JSON.stringify(body),
    });
    return ((await answer.json()) as { data: Record<string, unknown> }).data;
  };
  const event = (id: number) => {
    const answered = { correct: true, unaided: true, difficulty: 0, at: id };
    return { id: `e${id}`, kind: "check", itemId: "osmosis", skillIds: ["cells"], ...answered };
  };
  const sendEvents = (from: number) =>
    call("POST", "/events", { events: Array.from({ length: 200 }, (_, place) => event(from + place)) });

  for (const from of [0, 200, 400, 400]) await sendEvents(from);
  const first = await call("GET", "/events");
  const second = await call("GET", `/events?since=${first.cursor}`);
  expect([first.more, second.more]).toEqual([true, false]);
  expect([first.events, second.events].flat()).toEqual(Array.from({ length: 600 }, (_, id) => event(id)));

  for (const [state, updatedAt] of [
    ["newer", 5],
    ["older", 3],
  ])
    await call("PUT", "/state", { items: [{ key: "lesson:cells", state, updatedAt }] });
  expect(await call("GET", "/state")).toEqual([{ key: "lesson:cells", state: "newer", updatedAt: 5 }]);
});
