import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { home, pastQuestion, post } from "#tests/circle.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { CircleSavedScreen } from "./saved-screen.tsx";
import { CirclePostScreen, CircleQuestionScreen } from "./thread/thread-screen.tsx";

test("if the server can't be reached, the student is offline, even on Wi-Fi; otherwise the server is at fault", async () => {
  const { unmount } = renderPage(<CircleSavedScreen />);
  expect(await screen.findByText("You're offline")).toBeVisible();
  unmount();
  answerRequests(() => [500]);
  renderPage(<CircleSavedScreen />);
  expect(await screen.findByText("Circle didn't load")).toBeVisible();
});

test.each([
  ["a post", <CirclePostScreen key="post" />, "/circle/post/?id=a", "Post a"],
  ["an answered question", <CircleQuestionScreen key="question" />, "/circle/question/?id=wire", "Correct"],
])("offline, %s of the stored home is shown without its replies", async (_what, thread, path, words) => {
  const qotd = pastQuestion({ mine: "b", answer: "b", postId: "p" });
  stored.circleHome.write({ at: 0, home: home([post("a")], { qotd }) });
  renderPage(thread, { path });
  expect(await screen.findByText("You're offline")).toBeVisible();
  expect(screen.getByText(words)).toBeVisible();
  expect(screen.queryByRole("textbox")).toBeNull();
});
