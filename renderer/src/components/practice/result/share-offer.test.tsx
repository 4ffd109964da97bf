import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { MASTER_FLAG } from "#common/feature-flags.ts";
import { question, result } from "#tests/data.ts";
import { renderPage } from "#tests/page.tsx";
import { answerRequests, disconnect } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { ShareOffer } from "./share-offer.tsx";

test("a milestone is offered unless the student never wants to be asked, also offline", async () => {
  stored.featureFlags.write({ [MASTER_FLAG]: true, circle_enabled: true });
  const first = result("2026-05-13", { Biology: [question("b", 0)] });
  const open = () => renderPage(<ShareOffer result={first} />);
  const offer = () => screen.queryByRole("link", { name: /^Share with your Circle/ });
  disconnect();
  const { unmount } = open();
  expect(offer()).toBeVisible();
  unmount();

  answerRequests(() => [200, { milestones: "never" }]);
  const second = open();
  await waitFor(() => expect(offer()).toBeNull());
  second.unmount();
  disconnect();
  open();
  expect(offer()).toBeNull();
});
