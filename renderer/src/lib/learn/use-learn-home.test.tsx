import { QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook, waitFor } from "@testing-library/react";
import type { PropsWithChildren } from "react";
import { expect, test } from "vitest";
import { answerRequests, disconnect } from "#tests/server.ts";
import { createQueryClient } from "~/lib/root/query-client.ts";
import { stored } from "~/lib/storage/stored.ts";
import { putDoc } from "./records/store.ts";
import { smallLesson } from "./small-lesson.ts";
import { useLearnHome } from "./use-learn-home.ts";

const client = createQueryClient();
const wrapper = ({ children }: PropsWithChildren) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
);
const openLearnHome = () => renderHook(() => useLearnHome(), { wrapper }).result;

test("the learn home shows what is stored at once, and then what is new", async () => {
  const home = openLearnHome();
  await waitFor(() => expect(home.current).toMatchObject({ status: "error", data: null }));

  const lessons = [smallLesson.id];
  const listed = { title: "", summary: "", minutes: 5, unitId: "unit", hash: "a", skills: [] };
  answerRequests(({ path }) => {
    const doc = { ...smallLesson, id: path.split("/").at(-1), title: `About ${path.split("/").at(-1)}` };
    if (path.startsWith("/learn/lessons/")) return [200, { data: { version: 1, hash: "a", doc } }];
    const manifest = { subject: "physics", units: [], lessons: lessons.map((id) => ({ id, ...listed })) };
    if (path.endsWith("/manifest")) return [200, { data: manifest }];
    return [200, { data: { subjects: [{ subject: "physics", lessons: lessons.length, cards: 0 }] } }];
  });
  act(home.current.reload);
  await waitFor(() => expect(home.current.data?.session).toMatchObject([{ lessonId: "lesson" }]));

  // A lesson that now comes first must not push away the row that the student reaches for.
  lessons.unshift("a-new-one");
  const again = openLearnHome();
  await waitFor(() => expect(again.current.data?.docs).toHaveLength(2));
  expect(again.current).toMatchObject({ status: "ready", data: { session: [{ lessonId: "lesson" }] } });

  disconnect();
  const offline = openLearnHome();
  await waitFor(() => expect(offline.current.status).toBe("stale"));
  expect(offline.current.data?.session).toMatchObject([{ lessonId: "a-new-one" }]);
});

test("today's lesson is one of a subject that the student writes", async () => {
  stored.userStats.write({ subjects: ["Chemistry"] });
  for (const subject of ["art", "chemistry"])
    await putDoc(`a-${subject}`, "lesson", subject, 1, "", { ...smallLesson, id: `a-${subject}`, subject });
  const home = openLearnHome();
  await waitFor(() => expect(home.current.data?.session).toMatchObject([{ lessonId: "a-chemistry" }]));
});
