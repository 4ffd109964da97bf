import { expect, test } from "vitest";
import { comment } from "#tests/circle.ts";
import { replyTree } from "./reply-tree.ts";

test("replies are listed below their parents, the accepted one first, with at most two levels of indentation", () => {
  const replies = [
    comment("a"),
    comment("a2", { parentId: "a", createdAt: "2026-10-05T14:00:00.000Z" }),
    comment("a1", { parentId: "a", createdAt: "2026-10-05T13:00:00.000Z" }),
    comment("a11", { parentId: "a1", accepted: true }),
    comment("a111", { parentId: "a11" }),
    comment("b", { accepted: true }),
    comment("left", { parentId: "gone" }),
    comment("round", { parentId: "and round" }),
    comment("and round", { parentId: "round" }),
  ];
  expect(replyTree(replies).map(({ reply, depth }) => `${depth} ${reply.id}`)).toEqual([
    "0 b",
    "0 a",
    "1 a1",
    "2 a11",
    "2 a111",
    "1 a2",
    "0 left",
  ]);
});
