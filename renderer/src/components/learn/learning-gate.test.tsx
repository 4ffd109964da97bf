import { screen } from "@testing-library/react";
import { Route, Routes } from "react-router";
import { beforeEach, expect, test, vi } from "vitest";
import { answerRequests } from "#tests/server.ts";

const newer = { desktop_experience_enabled: true, learn_v2_enabled: true };
const hubOnly = { desktop_experience_enabled: true, learn_hub_v2_enabled: true };
const soon = "Practise with real past questions";

// Flags are read once for each page load, so each case loads the modules anew.
beforeEach(() => void vi.resetModules());

test.each([
  ["live", { ...newer, learning_content_enabled: true }, "/notes", "/notes", "The notes"],
  ["in the newer area", newer, "/notes?subject=biology", "/learn/v2/notes/", "Newer"],
  ["for explainers, with the hub alone", hubOnly, "/explainer", "/learn/v2/explain/", "Newer"],
  ["with the hub alone", hubOnly, "/notes", "/notes", soon],
  ["on the cover", newer, "/learn/", "/learn/", soon],
  ["without the master flag", { learn_v2_enabled: true }, "/notes", "/notes", soon],
])("an older learn page %s", async (_case, flags, path, address, shown) => {
  localStorage.setItem("vazuzevu_feature_flags", JSON.stringify(flags));
  const page = await open(path);
  expect(screen.getByRole("heading")).toHaveTextContent(shown);
  expect(page.address()).toBe(address);
});

test("learning content that goes live shows without a reload", async () => {
  answerRequests(() => [200, { flags: { learning_content_enabled: true } }]);
  await open("/notes");
  expect(await screen.findByText("The notes")).toBeVisible();
});

async function open(path: string) {
  const { LearningGate } = await import("./learning-gate.tsx");
  const { renderPage } = await import("#tests/page.tsx");
  const older = (
    <LearningGate>
      <h1>The notes</h1>
    </LearningGate>
  );
  return renderPage(
    <Routes>
      <Route path="/learn/v2/*" element={<h1>Newer</h1>} />
      <Route path="*" element={older} />
    </Routes>,
    { path },
  );
}
