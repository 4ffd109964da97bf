import { expect, test } from "vitest";
import { ApiError } from "../api/client.ts";
import { sendExactlyOnce } from "./send-exactly-once.ts";

/** Simulates a server that stores words. The connection can fail before or after it receives one. */
function serve() {
  const words: string[] = [];
  const lost = new ApiError(0, null);
  let line: "whole" | "dead" | "dead on the way back" = "whole";
  const ids = async () => {
    if (line === "dead") throw lost;
    return words.map((_, id) => String(id));
  };
  const sendOnce = sendExactlyOnce();
  return {
    words,
    say: (word: string, through: typeof line = "whole") => {
      line = through;
      return sendOnce({
        known: ids,
        async send() {
          if (line === "dead") throw lost;
          words.push(word);
          if (line === "whole") return words.length - 1;
          line = "dead";
          throw lost;
        },
        find: async (isKnown) => {
          const there = (await ids()).filter((id) => !isKnown({ id }) && words[Number(id)] === word);
          return there.length > 0 ? Number(there[0]) : null;
        },
      });
    },
  };
}

test("a post whose response was lost is found on the next try, and the same text can be sent again later", async () => {
  const { words, say } = serve();
  expect(await say("Thanks")).toBe(0);
  await expect(say("Thanks", "dead on the way back")).rejects.toThrow();
  await expect(say("Thanks", "dead")).rejects.toThrow();
  expect(await say("Thanks")).toBe(1);
  expect(await say("Thanks")).toBe(2);
  expect(words).toHaveLength(3);
});
