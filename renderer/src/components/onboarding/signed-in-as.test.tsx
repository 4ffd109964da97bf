import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { markSetupComplete, saveSession } from "~/lib/session/session.ts";
import { SignedInAs } from "./signed-in-as.tsx";

test("somebody else can leave an unfinished set-up; a student who changes her exams later isn't asked", () => {
  saveSession("token", "refresh", undefined, { id: "ada", fullName: "Ada Obi" });
  const { unmount } = renderPage(<SignedInAs />);
  expect(screen.getByText(/^You are Ada Obi/)).toBeVisible();
  unmount();
  markSetupComplete();
  renderPage(<SignedInAs />);
  expect(screen.queryByText(/^You are/)).toBeNull();
});
