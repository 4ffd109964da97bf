import { fireEvent, screen, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { question, result } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { stored } from "~/lib/storage/stored.ts";
import { ClassicResult } from "./classic-result.tsx";
import { ResultViewV2 } from "./result-view-v2.tsx";

const taken = result("2026-10-05", {
  Physics: [question("1", 0), question("2", 1, { topic: "Waves", explanation: "It bends." })],
  Music: [question("3", null), question("4", 2, { flagged: true })],
});
const written = vi.fn(async (_text: string) => {});

beforeEach(() => {
  vi.stubGlobal("matchMedia", () => ({ matches: true }));
  vi.stubGlobal("vazuzevu", { clipboardWriteText: written });
});

const press = (name: string | RegExp) => userEvent.click(screen.getByRole("button", { name }));
const listed = () => within(screen.getByRole("list", { name: "Questions" })).getAllByRole("button");

describe.each([
  ["classic", ClassicResult],
  ["newer", ResultViewV2],
])("the %s result", (_look, View) => {
  test("lists the wrong answers, and arrow buttons move through them", async () => {
    renderPage(<View result={taken} />);
    expect(listed().map(({ textContent }) => textContent)).toEqual([
      "Physics · WavesQuestion 2",
      "MusicQuestion 4",
    ]);
    await userEvent.click(listed()[0] as HTMLElement);
    expect(screen.getByRole("dialog", { name: "Physics · Question 1 of 2" })).toHaveTextContent("It bends.");
    expect(screen.getByRole("button", { name: "Previous question" })).toBeDisabled();

    await press("Next question");
    const last = screen.getByRole("dialog", { name: "Music · Question 2 of 2" });
    expect(last).toHaveTextContent("You got this wrong. You flagged it during the test.");
    expect(within(last).getByText("right").closest("li")).toHaveTextContent("Correct answer");
    expect(within(last).getByText("worse").closest("li")).toHaveTextContent("Your answer");
    fireEvent.keyDown(document.body, { key: "ArrowRight" });
    fireEvent.keyDown(document.body, { key: "ArrowLeft" });
    expect(screen.getByRole("dialog", { name: "Physics · Question 1 of 2" })).toBeVisible();
  });

  test("offers a drill of exactly the missed questions", async () => {
    const { address } = renderPage(<View result={taken} />);
    await press("Practise the 3 you missed");
    expect(address()).toBe("/test-taking");
    const asked = Object.values(stored.activeTest.read()?.preloadedQuestions ?? {}).flat();
    expect(asked.map(({ id }) => id)).toEqual(["2", "3", "4"]);
  });

  test("without its questions has each subject's score, says so, and offers only a retake", async () => {
    renderPage(<View result={{ ...taken, questions: undefined }} />);
    expect(document.body).toHaveTextContent(/Physics ?1 ?\/ ?2.*Music ?0 ?\/ ?2/);
    expect(screen.getByText(/^The questions of this test are no longer kept/)).toBeVisible();
    expect(screen.queryByRole("button", { name: /^(Practise|Wrong)/ })).toBeNull();
    await press(/^Retake/);
    expect(stored.activeTest.read()?.subjects).toHaveProperty("Music.qs", "2");
  });

  test("can be copied as text", async () => {
    renderPage(<View result={taken} />);
    await press("Copy result");
    expect(written.mock.lastCall?.[0]).toMatch(
      /^My Vazuzevu result\n\nScore: 25% \(1\/4\)\n• Physics: 50%\n• Music: 0%\n\nhttps:/,
    );
  });
});

test("a question's square opens that question, also a second time", async () => {
  renderPage(<ResultViewV2 result={taken} />);
  for (const _time of ["first", "second"]) {
    await press("Question 3, skipped. Open it");
    expect(screen.getByRole("dialog", { name: "Music · Question 3 of 4" })).toHaveTextContent(
      "You left this blank.",
    );
    await press("Close");
  }
  expect(screen.getByRole("button", { name: "All" })).toBePressed();
});
