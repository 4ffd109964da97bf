import { userEvent } from "@testing-library/user-event";
import { expect, test } from "vitest";
import { ask } from "./message-box.ts";

test("a question is answered with the keyboard alone", async () => {
  const answer = ask("Submit anyway?", { stay: "Keep going", submit: "Submit" });
  await userEvent.keyboard("{Enter}");
  expect(await answer).toBe("submit");
});
