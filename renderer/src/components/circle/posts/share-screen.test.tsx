import { screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { type ShareOffer, shareHref } from "~/lib/circle/milestone-offer.ts";
import { sharedKeys } from "~/lib/circle/milestone-shares.ts";
import { stored } from "~/lib/storage/stored.ts";
import { CircleShareScreen } from "./share-screen.tsx";

const offer: ShareOffer = {
  key: "personal_best:1",
  claim: { type: "personal_best", attemptId: "1" },
  milestone: { type: "personal_best", n: null, subject: "Physics", paper: null, score: null },
  pct: 0,
};
const open = (given: Partial<ShareOffer> = {}) =>
  renderPage(<CircleShareScreen />, { path: shareHref({ ...offer, ...given }) });
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

function serve({ onboarded = true, audience = "everyone", young = false }) {
  return answerRequests(({ path }) => {
    if (path.endsWith("/me"))
      return [200, { onboarded, profile: { username: "ada", name: "Ada" }, prefill: {} }];
    return [200, path.endsWith("/prefs") ? { audience, young } : {}];
  });
}

test("a score is shared only if the student chooses to", async () => {
  const calls = serve({});
  const { address } = open();
  expect(await screen.findByText("Everyone in Circle will see this.")).toBeVisible();
  expect(screen.getByRole("img")).toHaveAccessibleName("Others will see: A new personal best in Physics");
  await userEvent.click(screen.getByRole("checkbox", { name: "Show my score" }));
  expect(screen.getByRole("img")).toHaveAccessibleName(/ in Physics, 0 percent$/);
  await press("Share");
  await waitFor(() => expect(address()).toBe("/circle/"));
  expect(calls.at(-1)?.body).toEqual({ ...offer.claim, showScore: true });
});

test.each([
  { audience: "followers" },
  // The student chose "everyone" before the server knew their age, or on another device.
  { audience: "everyone", young: true },
])("with the settings %j a milestone is shared with followers only", async (prefs) => {
  serve(prefs);
  open({ pct: null });
  expect(await screen.findByText("Only people who follow you will see this.")).toBeVisible();
  expect(screen.queryByRole("checkbox")).toBeNull();
});

test('after a server error the student can press "Share" again', async () => {
  let isRefused = true;
  answerRequests(({ method }) => (method === "POST" && isRefused ? [400] : [200, {}]));
  const { address } = open();
  await press("Share");
  isRefused = false;
  await userEvent.click(await screen.findByRole("button", { name: "Share" }));
  await waitFor(() => expect(address()).toBe("/circle/"));
});

test("a milestone shared offline waits in the outbox", async () => {
  const { address } = open();
  await press("Share");
  await waitFor(() => expect(address()).toBe("/circle/"));
  expect(stored.circleOutbox.read()).toMatchObject([{ claim: { ...offer.claim, showScore: false } }]);
});

test("a student who hasn't joined Circle is sent to the form, and nothing is shared", async () => {
  const calls = serve({ onboarded: false });
  const { address } = open();
  await screen.findByText("Ada");
  await press("Share");
  await waitFor(() => expect(address()).toBe("/circle/welcome/"));
  expect(calls.filter(({ method }) => method === "POST")).toEqual([]);
  expect(stored.circleOutbox.read()).toEqual([]);
});

test("a declined milestone isn't offered again", async () => {
  const { address } = open();
  await press("Not now");
  await waitFor(() => expect(address()).toBe("/before"));
  expect(sharedKeys()).toEqual([offer.key]);
});

test("an incomplete URL has nothing to share", () => {
  renderPage(<CircleShareScreen />, { path: shareHref(offer).slice(0, 80) });
  expect(screen.getByText("Nothing to share here")).toBeVisible();
});
