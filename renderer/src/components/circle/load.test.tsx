import { act, screen } from "@testing-library/react";
import { afterEach, expect, test } from "vitest";
import { home, pastQuestion, post } from "#tests/circle.ts";
import { renderPage } from "#tests/page.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { useSyncStore } from "~/lib/use-sync-store.ts";
import { CircleSavedScreen } from "./saved-screen.tsx";
import { CirclePostScreen, CircleQuestionScreen } from "./thread/thread-screen.tsx";

afterEach(() => useSyncStore.getState().setOnline(true));

test("Circle says that the student is offline only without a connection, not if the server doesn't answer", async () => {
  renderPage(<CircleSavedScreen />);
  expect(await screen.findByText("Circle didn't load")).toBeVisible();
  expect(screen.getByText(/^No connection\./)).toBeVisible();
  act(() => useSyncStore.getState().setOnline(false));
  expect(screen.getByText("You're offline")).toBeVisible();
});

test.each([
  ["a post", <CirclePostScreen key="post" />, "/circle/post/?id=a", "Post a"],
  ["an answered question", <CircleQuestionScreen key="question" />, "/circle/question/?id=wire", "Correct"],
])(
  "without an answer, %s of the stored home is shown without its replies",
  async (_what, thread, path, words) => {
    const qotd = pastQuestion({ mine: "b", answer: "b", postId: "p" });
    stored.circleHome.write({ at: 0, home: home([post("a")], { qotd }) });
    renderPage(thread, { path });
    expect(await screen.findByText("Circle didn't load")).toBeVisible();
    expect(screen.getByText(words)).toBeVisible();
    expect(screen.queryByRole("textbox")).toBeNull();
  },
);
