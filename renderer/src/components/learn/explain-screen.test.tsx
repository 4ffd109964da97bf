import "fake-indexeddb/auto";
import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test } from "vitest";
import { renderPage } from "#tests/page.tsx";
import { answerRequests } from "#tests/server.ts";
import { stored } from "~/lib/storage/stored.ts";
import { Learn2Explain } from "./explain-screen.tsx";

const node = (id: string, title: string, parent?: string) => ({
  id,
  title,
  parent,
  depth: parent ? 1 : 0,
  kind: "topic",
});
const outline = [
  node("1", "Waves"),
  node("1.1", "Echoes", "1"),
  ...Array.from({ length: 8 }, (_, at) => node(`${at + 2}`, `Topic ${at + 2}`)),
  node("2.1", "Springs", "2"),
];
const documents = ["physics", "chemistry"].map((subject) => ({
  id: `jamb-${subject}`,
  authority: "jamb",
  subject,
  version: 1,
  sha256: subject,
}));

beforeEach(() => {
  stored.userStats.write({ subjects: ["Biology", "Chemistry", "Physics"] });
  answerRequests(({ path }) => {
    if (path === "/syllabus/manifest") return [200, { data: { documents } }];
    const { id, subject, sha256 } = documents.find(({ subject }) => path.endsWith(subject)) ?? {};
    const own = subject === "physics" ? outline : [node("1", "Acids")];
    return [200, { data: { id, subject, authority: {}, release: { sha256 }, outline: own } }];
  });
});
const open = () => renderPage(<Learn2Explain />, { path: "/learn/v2/explain?subject=Physics" });

test("a typed topic is taught as it is, without surrounding spaces", async () => {
  const { address } = open();
  const field = screen.getByRole("textbox", { name: "What should Zorby teach you?" });
  await userEvent.type(field, "  ");
  expect(screen.getByRole("button", { name: "Teach me" })).toBeDisabled();
  await userEvent.type(field, "Why is the sky blue? {Enter}");
  expect(address()).toBe("/learn/v2/teach/?subject=Physics&topic=Why%20is%20the%20sky%20blue%3F");
});

test("an official topic is found by its parts, which open one topic at a time", async () => {
  open();
  await userEvent.click(await screen.findByRole("button", { name: "Show the parts of Topic 2" }));
  await userEvent.click(screen.getByRole("button", { name: "Show the parts of Waves" }));
  expect(screen.queryByRole("link", { name: "Springs" })).toBeNull();
  expect(screen.getByRole("link", { name: "Echoes" })).toHaveAttribute(
    "href",
    "/learn/v2/teach/?subject=Physics&topic=Waves&subtopic=Echoes",
  );
  await userEvent.type(screen.getByRole("searchbox", { name: "Find a topic" }), "SPRING");
  expect(screen.getAllByRole("listitem")).toHaveLength(1);
  // Short lists have no search field.
  await userEvent.click(screen.getByRole("radio", { name: "Chemistry" }));
  expect(await screen.findByRole("link", { name: "Acids" })).toBeVisible();
  await userEvent.click(screen.getByRole("radio", { name: "Biology" }));
  expect(await screen.findByText("No official Biology syllabus here yet")).toBeVisible();
});
