import { expect, test } from "vitest";
import type { CircleHome, CirclePost, CircleProfile, CircleThread } from "#common/api/circle-records.ts";
import { idOf } from "../../scripts/content/ids.ts";
import { openBackend } from "../backend.ts";
import type { PublishedContent } from "../published-content.ts";
import { STUDENT } from "../seed.ts";
import { localApi } from "../server.ts";

const WIRE = idOf("physics", "question", "wire-drawn-to-double-length");

type Answer = CircleHome &
  CircleThread &
  CircleProfile & { posts: CirclePost[]; qotd: object; code?: string };

/** A server with today's physics question and two students. */
function openServer() {
  const questions = [
    {
      id: WIRE,
      examType: "JAMB",
      year: "2026",
      questionText: "A wire is drawn out.",
      options: { a: "R", d: "4R" },
      correctAnswer: "d",
    },
  ];
  const payload = { questions, questionGroups: [], flashcards: [], syllabus: [], library: [] };
  const content: PublishedContent = {
    slugs: ["physics"],
    subject: (slug) => (slug === "physics" ? { payload, synced: [], digest: "" } : undefined),
    image: () => undefined,
  };
  const backend = openBackend(undefined, content);
  const api = localApi(backend);
  return function signIn(email: string) {
    const account = backend.accounts.byEmail(email) ?? backend.accounts.create({ email, name: "Bola Ade" });
    const { accessToken } = backend.sessions.start(account);
    return async (method: string, path: string, body?: object) => {
      const response = await api.request(`/api/community/app${path}`, {
        method,
        headers: { "Content-Type": "application/json", Authorization: `Bearer ${accessToken}` },
        body: body && JSON.stringify(body),
      });
      return { status: response.status, body: (await response.json()) as Answer };
    };
  };
}

test("a new student can read at once, and post after joining with a free name and a valid age", async () => {
  const bola = openServer()("bola@example.com");
  const { feed, onboarded } = (await bola("GET", "/home")).body;
  const [post] = feed.posts as [CirclePost];
  const reply = () => bola("POST", `/posts/${post.id}/comments`, { body: "Thank you", parentId: null });
  expect([onboarded, (await reply()).body.code]).toEqual([false, "ONBOARDING"]);

  const born = (birthYear: number) => ({ birthYear, username: "bola_reads" });
  const wanted = { examTrack: "WAEC", examYear: 2027, stream: null, hubs: ["waec"], acceptedRules: true };
  const join = (given: object) => bola("POST", "/onboard", { ...wanted, ...given });
  expect((await join({ ...born(2010), username: "Amara_O" })).status).toBe(409);
  expect((await join(born(new Date().getFullYear() - 12))).status).toBe(403);
  expect((await join(born(2010))).status).toBe(200);
  expect((await reply()).status).toBe(200);
  const { comments } = (await bola("GET", `/posts/${post.id}`)).body;
  expect(comments.at(-1)).toMatchObject({
    body: "Thank you",
    mine: true,
    author: { username: "bola_reads" },
  });
});

test("a vote sent twice counts once, and only for its student", async () => {
  const signIn = openServer();
  const [amara, bola] = [signIn(STUDENT.email), signIn("bola@example.com")];
  const firstOf = async (student: typeof amara) =>
    (await student("GET", "/feed?tab=needs")).body.posts[0] as CirclePost;
  const { id, score, myVote } = await firstOf(amara);
  for (const _time of ["once", "twice"]) await amara("PUT", `/posts/${id}/vote`, { value: 1 });
  expect(await firstOf(amara)).toMatchObject({ id, myVote: 1, score: score + 1 - myVote });
  expect(await firstOf(bola)).toMatchObject({ id, myVote: 0 });
});

test("the question of the day reveals its answer only to students who have answered", async () => {
  const amara = openServer()(STUDENT.email);
  const { qotd } = (await amara("GET", "/home")).body;
  expect(qotd).toMatchObject({ questionId: WIRE, answer: null, split: [], total: 0 });
  const answered = (await amara("POST", `/questions/${WIRE}/answer`, { choice: "a" })).body.qotd;
  expect(answered).toMatchObject({ answer: "d", mine: "a", total: 1301 });
});

test("students who blocked each other don't see each other in any feed", async () => {
  const amara = openServer()(STUDENT.email);
  const authors = async () => (await amara("GET", "/home")).body.feed.posts.map(({ author }) => author.id);
  const stranger = (await amara("GET", "/people/ebuka_nice")).body.person.id;
  expect(await authors()).toContain(stranger);
  await amara("PUT", `/people/${stranger}/block`, { on: true });
  expect(await authors()).not.toContain(stranger);
});

test("milestones of students under sixteen are visible to followers only, whatever they chose", async () => {
  const signIn = openServer();
  const [amara, bola] = [signIn(STUDENT.email), signIn("bola@example.com")];
  const profile = { examTrack: null, examYear: null, stream: null, hubs: [], acceptedRules: true };
  const birthYear = new Date().getFullYear() - 15;
  await bola("POST", "/onboard", { ...profile, username: "bola_reads", birthYear });
  await bola("POST", "/milestones", { type: "questions", n: 100 });
  const seen = async () => (await amara("GET", "/people/bola_reads")).body;
  const { person, posts } = await seen();
  expect(posts).toEqual([]);
  await amara("PUT", `/people/${person.id}/follow`, { on: true });
  expect((await seen()).posts).toHaveLength(1);
});
