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

test("a time-out ends the try at once, and the next one finds out whether the post arrived", async () => {
  const sendOnce = sendExactlyOnce();
  const calls: string[] = [];
  const say = (...hanging: string[]) => {
    const call = async (name: string, answer: unknown) => {
      calls.push(name);
      if (hanging.includes(name)) throw new ApiError(0, null, "The server took too long.");
      return answer as never;
    };
    calls.length = 0;
    return sendOnce<string>({
      known: () => call("known", []),
      send: () => call("send", "sent"),
      find: () => call("find", "found"),
    });
  };
  await expect(say("known")).rejects.toThrow();
  expect(calls).toEqual(["known"]);
  await expect(say("send")).rejects.toThrow();
  expect(calls).toEqual(["known", "send"]);
  await expect(say("find")).rejects.toThrow();
  expect(calls).toEqual(["find"]);
  expect(await say()).toBe("found");
});
