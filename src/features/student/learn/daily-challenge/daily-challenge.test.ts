import { findByRole, getByRole, getByText } from "@testing-library/dom";
import { userEvent } from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { question, running } from "#tests/data.ts";
import { stored } from "~/lib/storage/stored.ts";

const page = document.body;
const press = async (name: string) => userEvent.click(await findByRole(page, "button", { name }));

async function open() {
  page.replaceChildren();
  vi.resetModules();
  await import("./daily-challenge.ts");
}

beforeEach(() => stored.userStats.write({ subjects: ["Art", "Biology", "Music"] }));

test("the challenge counts once its test has started, which never replaces another test without asking", async () => {
  const before = running({ Physics: [question("a", 0)] });
  stored.activeTest.write(before);
  await open();
  expect(getByText(page, "8 questions, 3 subjects")).toBeVisible();
  await press("Start Challenge");
  await press("Resume");
  expect([stored.activeTest.read(), stored.dailyChallenge.read()]).toEqual([before, {}]);

  await press("Start Challenge");
  await press("Start the new one");
  const each = { year: "Random", qs: "3", time: "8" };
  await vi.waitFor(() => expect(stored.dailyChallenge.read().date).toBeDefined());
  expect(stored.activeTest.read()).toMatchObject({
    mode: "study",
    instantCorrections: true,
    subjects: { Art: each, Biology: each, Music: each },
  });
  await open();
  expect(getByText(page, "Today's challenge is done")).toBeVisible();
});

test("without subjects the page says where to get them", async () => {
  stored.userStats.write({});
  await open();
  expect(getByRole(page, "link", { name: "Open Download Manager" })).toBeVisible();
});
