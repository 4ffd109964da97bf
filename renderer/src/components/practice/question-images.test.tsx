import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { QuestionImages } from "./question-images.tsx";

function TwoQuestions() {
  const [isSecond, setSecond] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setSecond(!isSecond)}>
        Other question
      </button>
      <QuestionImages value={isSecond ? null : `${"0".repeat(64)}.png`} />
    </>
  );
}

test("a diagram that couldn't be loaded is tried again when its question is shown again, and then kept", async () => {
  const resolveImage = vi.fn(async () => "data:image/png;base64,").mockResolvedValueOnce("");
  vi.stubGlobal("vazuzevu", { media: { resolveImage } });
  renderPage(<TwoQuestions />);
  expect(await screen.findByRole("alert")).toHaveTextContent("couldn't be loaded");
  const turnBothWays = () => userEvent.dblClick(screen.getByRole("button", { name: "Other question" }));
  await turnBothWays();
  expect(await screen.findByAltText("Question diagram")).toBeVisible();
  await turnBothWays();
  expect(resolveImage).toHaveBeenCalledTimes(2);
});
