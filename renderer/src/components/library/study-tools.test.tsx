import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { question, result } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import LearnPage from "~/app/learn/page.tsx";
import { Link } from "~/components/link.tsx";
import { pathTo } from "~/lib/navigation/pages.ts";
import { stored } from "~/lib/storage/stored.ts";
import { StudyToolsScreen } from "./study-tools-screen.tsx";

const lesson = { id: "cells", subject: "biology", level: "SS2", title: "Cells", items: [], sortOrder: 0 };
const position = { results: [], updatedAt: 0 };

test("a link to another subject opens that subject's tools, even from this page", async () => {
  stored.userStats.write({ subjects: ["Art", "Biology"] });
  stored.featureFlags.write({ learning_content_enabled: true });
  const page = (
    <>
      <Link to={pathTo("learn", { subject: "Art" })}>Art's tools</Link>
      <LearnPage />
    </>
  );
  renderPage(page, { path: "/learn?subject=Biology" });
  expect(screen.getByRole("heading", { level: 1 })).toHaveTextContent("Biology");
  await userEvent.click(screen.getByText("Art's tools"));
  expect(screen.getByRole("heading", { level: 1 })).toHaveTextContent("Art");
});

test("the study tools list what the subject has and what is missing", async () => {
  const counts = { notes: 1200, videos: 0, flashcards: 1, syllabus: 9, subject: "", questions: 0, theory: 0 };
  vi.stubGlobal("vazuzevu", { query: { getSubjectCatalog: async () => counts } });
  answerRequests(() => [200, { announcements: [{ type: "new_content", title: "Fresh notes" }] }]);
  stored.userStats.write({ subjects: ["Art", "Biology"] });
  stored.syncedLessons.write([lesson]);
  stored.lessonPositions.write({
    gone: { ...position, index: 1, total: 4 },
    cells: { ...position, index: 3, total: 4 },
  });
  const questions = [0, 0, 1].map((answer, at) => question(`q${at}`, answer));
  stored.testHistory.write([result("2026-10-05T08:00:00.000Z", { Biology: questions })]);
  renderPage(<StudyToolsScreen />, { path: "/learn?subject=Biology" });

  expect(await screen.findByRole("link", { name: /^Notes1,200 notes/ })).toHaveAttribute(
    "href",
    "/notes?subject=Biology",
  );
  expect(screen.getByRole("link", { name: /^Flashcards1 cardD/ })).toBeVisible();
  expect(screen.getByText(/^Not published/)).toHaveTextContent(
    "Not published for Biology yet: Videos, Syllabus, Practicals.",
  );
  expect(screen.getByText("67% accuracy across 3 questions practised")).toBeVisible();
  expect(screen.getByText("Lesson · 3 of 4 done").closest("a")).toHaveAttribute(
    "href",
    "/lessons?subject=Biology&lesson=cells",
  );
  expect(await screen.findByText("new content")).toBeVisible();
});
