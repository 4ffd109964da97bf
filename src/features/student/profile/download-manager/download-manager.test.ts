import { findByText, getByRole } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { KEY, offerPackage, openBank, SHIPPED } from "#tests/packages.ts";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { sealSecond } from "../../../../../local-api/package-sealing.ts";

const NEWEST = { questions: [{ id: "new 1" }, { id: "new 2" }] };
const FULL = { questions: [{ id: "1" }, { id: "2" }, { id: "3" }] };

let installed: ReturnType<typeof openBank>;
beforeEach(() => {
  installed = openBank();
  document.body.replaceChildren();
  vi.resetModules();
});

const press = (name: string | RegExp) => userEvent.click(getByRole(document.body, "button", { name }));
const said = (words: string | RegExp) => findByText(document.body, words);
const openPage = () => import("./download-manager.ts");

function haveBiology(version: string) {
  installed.biology = FULL;
  stored.userStats.write({ subjects: ["Biology"] });
  stored.contentVersions.write({ biology: { version, questionCount: 3 } });
}

test("a subject can be added and removed, and its content stays in the question bank", async () => {
  await offerPackage(sealSecond(NEWEST, KEY));
  await openPage();
  await said("Server connected");
  expect(document.body).toHaveTextContent("0 subjects installed · 0 questions total");
  await press(/^Biology/);
  await said("Biology ready — 2 questions installed");
  expect(installed.biology).toEqual({ ...NEWEST, source: "server", version: "7" });
  expect(stored.installedVersions.read()).toEqual({ biology: "7" });
  await said("2 Questions · 0 Flashcards · v7");
  expect(Object.keys(localStorage).filter((key) => key.includes("pending_bundle"))).toEqual([]);

  await press("Remove Biology");
  await press("Remove");
  await said("Biology removed");
  expect(stored.userStats.read().subjects).toEqual([]);
  expect(document.body).toHaveTextContent("0 subjects installed · 0 questions total");
  expect(installed.biology).toBeDefined();
});

test("a subject that one student removes, or adds again offline, keeps its update for the others", async () => {
  haveBiology("6");
  await openPage();
  await said("Offline mode");
  const others = stored.userStats.read();
  await press("Remove Biology");
  await press("Remove");
  await press(/^Biology/);
  await said("Biology added — 3 questions ready");
  await press("Remove Biology");
  await press("Remove");

  stored.userStats.write(others);
  await offerPackage(sealSecond(NEWEST, KEY));
  document.body.replaceChildren();
  vi.resetModules();
  await openPage();
  await said("v6 → v7");
});

test.each([
  [
    "is damaged",
    () => offerPackage(sealSecond(NEWEST, KEY), { checksum: "other" }),
    /^Failed: Checksum mismatch/,
  ],
  ["is empty", () => offerPackage(sealSecond({ questions: [] }, KEY)), /^Failed: .*package may be empty$/],
])("an update that %s leaves the subject as it was", async (_fault, offer, reason) => {
  haveBiology("6");
  await offer();
  await openPage();
  await said("v6 → v7");
  await press("Update Biology now");
  await said(reason);
  expect(installed.biology).toBe(FULL);
  expect(stored.contentVersions.read().biology).toEqual({ version: "6", questionCount: 3 });
});

test.each([
  ["the shipped copy is added", undefined, SHIPPED, 1],
  ["what another student has downloaded is taken, and stays", FULL, FULL, 3],
])("offline %s", async (_rule, before, after, questions) => {
  if (before) installed.biology = before;
  const isCopy = ({ url }: { url: string }) => url.endsWith("/bundles/biology.json");
  const calls = answerRequests((call) => (isCopy(call) ? [200, SHIPPED] : [404]));
  await openPage();
  await said("Offline mode");
  await press("Music");
  await said("Failed to add Music: No bundle for music");
  await userEvent.dblClick(getByRole(document.body, "button", { name: "Biology" }));
  await said(`Biology added — ${questions} questions ready`);
  expect(installed).toEqual({ biology: after });
  expect(calls.filter(isCopy)).toHaveLength(before ? 0 : 1);
});
