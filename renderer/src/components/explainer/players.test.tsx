import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import TeachPage from "~/app/learn/v2/teach/page.tsx";
import { Link } from "~/components/link.tsx";
import { saveSession } from "~/lib/session/session.ts";
import { speak } from "~/lib/speech/speech.ts";
import { stored } from "~/lib/storage/stored.ts";
import { teachHref } from "~/lib/syllabus/outline.ts";
import { ExplainerScreen } from "./explainer-screen.tsx";
import { TeachScreen } from "./teach-screen.tsx";

vi.mock("~/lib/speech/speech.ts", () => ({ speak: vi.fn(), stopSpeech: vi.fn() }));

beforeEach(() => saveSession("token"));

const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
const next = () => screen.getByRole("button", { name: /^(Next|Finish)$/ });

const lesson = (say: string) => ({
  explainer: {
    title: "Ohm's law",
    beats: [
      { say, canvas: [{ type: "equation", value: "\\(V = IR\\)" }] },
      {
        say: "Now you",
        check: { question: "Which is it?", options: ["A volt", "An ohm"], answer: 1, explain: "Ohm." },
      },
    ],
  },
});

test("a lesson waits for the student's answer and can be taught again in another way", async () => {
  let answer: [number, object] = [200, lesson("x".repeat(1000))];
  const calls = answerRequests(() => answer);
  renderPage(<TeachScreen />, { path: "/learn/v2/teach?subject=Physics&topic=Current&subtopic=Resistance" });
  expect(await screen.findByText("Step 1 of 2")).toBeVisible();
  await userEvent.keyboard("{ArrowRight}{ArrowRight}");
  expect(next()).toBeDisabled();
  await userEvent.click(screen.getByRole("radio", { name: /A volt/ }));
  expect(screen.getByText("Ohm.")).toBeVisible();
  expect(screen.getByRole("radio", { name: /Right answer.*An ohm/ })).toBeDisabled();
  await userEvent.keyboard("m{ArrowRight}");
  expect(stored.teachMuted.read()).toBe(true);
  expect(screen.getByRole("heading", { name: "That is Current." })).toBeVisible();

  answer = [503, {}];
  await press("Go deeper");
  expect(await screen.findByRole("alert")).toHaveTextContent("Zorby is busy right now. Try again shortly.");
  answer = [200, lesson("Deeper")];
  await press("Go deeper");
  expect(await screen.findByText("Deeper")).toBeVisible();
  expect(calls[0]?.body).toEqual({
    subject: "Physics",
    topic: "Current",
    subtopic: "Resistance",
    mode: "teach",
  });
  expect(calls[2]?.body).toMatchObject({ mode: "deeper", priorSummary: "x".repeat(900) });
});

test.each([
  ["no connection", null, "Could not reach Vazuzevu"],
  ["too many lessons", [429, {}], "a lot of lessons today"],
  ["an answer without a lesson", [200, { explainer: { title: "Waves" } }], "Could not reach Vazuzevu"],
] as const)("with %s the lesson can be asked for again", async (_case, answer, reason) => {
  if (answer) answerRequests(() => answer);
  renderPage(<TeachScreen />, { path: "/learn/v2/teach?subject=Physics&topic=Waves" });
  expect(await screen.findByRole("alert")).toHaveTextContent(reason);
  answerRequests(() => [200, lesson("Waves carry energy")]);
  await press("Try again");
  expect(await screen.findByText("Waves carry energy")).toBeVisible();
});

test("a late response for a topic that the student has left is ignored", async () => {
  const answers = new Map<string, () => void>();
  answerRequests(({ body }) => {
    const { topic } = body as { topic: string };
    return new Promise((done) => answers.set(topic, () => done([200, lesson(`About ${topic}`)])));
  });
  const page = (
    <>
      <Link to={teachHref("Physics", "Heat")}>Heat</Link>
      <TeachPage />
    </>
  );
  renderPage(page, { path: "/learn/v2/teach?subject=Physics&topic=Waves" });
  await vi.waitFor(() => expect(answers.has("Waves")).toBe(true));
  await userEvent.click(screen.getByRole("link", { name: "Heat" }));
  await vi.waitFor(() => expect(answers.has("Heat")).toBe(true));
  answers.get("Heat")?.();
  expect(await screen.findByText("About Heat")).toBeVisible();
  answers.get("Waves")?.();
  await new Promise((done) => setTimeout(done, 20));
  expect(screen.getByText("About Heat")).toBeVisible();
});

test("without a topic no lesson is requested", () => {
  const calls = answerRequests(() => [200, lesson("")]);
  renderPage(<TeachScreen />, { path: "/learn/v2/teach?subject=Physics" });
  expect(screen.getByRole("link", { name: "Choose a topic" })).toBeVisible();
  expect(calls).toEqual([]);
});

const explainer = (id: string, subject: string) => ({
  id,
  subject,
  title: `About ${id}`,
  beats: [{ say: "Look." }],
});

test.each([
  ["by the subject's name", "Further Mathematics", "?subject=Further%20Mathematics", "About cached"],
  ["by its slug", "further-mathematics", "?subject=Further%20Mathematics", "About cached"],
  ["on the server", "Physics", "?subject=Further%20Mathematics", "About sent"],
  ["by its id", "Further Mathematics", "?id=cached", "About cached"],
  ["nowhere, which shows a sample", "Physics", "?id=none&subject=Physics", "Monohybrid Crosses"],
])("an explainer is found %s", async (_case, subject, query, title) => {
  const cached = explainer("cached", subject);
  stored.syncedExplainers.write([{ ...cached, skillIds: [] }]);
  const calls = answerRequests(() => [200, { explainers: [explainer("sent", "Further Mathematics")] }]);
  renderPage(<ExplainerScreen />, { path: `/explainer${query}` });
  expect(await screen.findByRole("heading", { name: title })).toBeVisible();
  expect(calls).toHaveLength(title === "About sent" ? 1 : 0);
  const notice = screen.queryByText("A sample explainer — nothing published for Physics yet");
  expect(notice !== null).toBe(query.includes("none"));
});

test("an explainer can be paused, resumed from the board, finished and watched again", async () => {
  renderPage(<ExplainerScreen />, { path: "/explainer" });
  await userEvent.click(await screen.findByRole("button", { name: "Next step" }));
  await press("Pause");
  await press("Back");
  await userEvent.click(screen.getAllByRole("button", { name: "Play" })[0] as HTMLElement);
  for (let beat = 1; beat <= 8; beat += 1) await userEvent.click(next());
  expect(screen.getByText("You finished “Monohybrid Crosses”.")).toBeVisible();
  await press("↺ Watch again");
  expect(screen.getByRole("button", { name: "Back" })).toBeDisabled();
});

test("an explainer's board shows signs as they are, and a missing voice is named beside it", async () => {
  vi.mocked(speak).mockImplementation((_text, options) => options?.onError?.());
  const beats = [{ say: "Look.", canvas: [{ type: "text", value: "2 * 3 = 6" }] }];
  stored.syncedExplainers.write([{ ...explainer("sum", "Physics"), beats, skillIds: [] }]);
  renderPage(<ExplainerScreen />, { path: "/explainer?id=sum" });
  expect(await screen.findByText("2 * 3 = 6")).toBeVisible();
  expect(screen.getByText(/^This computer has no voice/)).toBeVisible();
  await press("Turn narration off");
  expect(screen.queryByText(/^This computer has no voice/)).toBeNull();
});
