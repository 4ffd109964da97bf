import { expect, test, vi } from "vitest";
import { ApiError } from "../api/client.ts";
import { type SentItem, sendExactlyOnce, type Unconfirmed } from "./send-exactly-once.ts";

type Line = "whole" | "doubled" | "dead" | "dead on the way back" | "silent";

/** Simulates a server that stores words, and a form that sends them over connections that fail. */
function serve(before: (SentItem & { word: string })[] = []) {
  const items = [...before];
  let clock = Date.parse("2026-10-05T12:00:00.000Z");
  let unconfirmed: Unconfirmed | undefined;

  function store(word: string) {
    const id = `new ${items.length - before.length + 1}`;
    items.push({ id, word, createdAt: new Date(clock).toISOString() });
    return id;
  }
  return {
    items,
    ids: () => items.map(({ id }) => id),
    wait: (ms: number) => (clock += ms),
    /** The student changes the words. */
    edit: () => (unconfirmed = undefined),
    async press(
      word: string,
      line: Line = "whole",
      { canDelete = true, isKnownReadable = true, isFoundLate = false, sendOnce = sendExactlyOnce } = {},
    ) {
      let isDead = line === "dead";
      const read = async () => {
        if (isDead) throw new ApiError(0, null);
        if (isFoundLate) return [];
        return items.filter((item) => item.word === word);
      };
      const id = await sendOnce({
        words: word,
        unconfirmed,
        remember: (sending) => (unconfirmed = sending),
        async known() {
          if (!isKnownReadable) throw new ApiError(500, null);
          return (await read()).map((item) => item.id);
        },
        async send() {
          if (line === "dead") throw new ApiError(0, null);
          if (line === "doubled") store(word);
          const sent = store(word);
          isFoundLate = false;
          isDead = line !== "whole" && line !== "doubled";
          if (line === "silent") throw new ApiError(0, null, "The server took too long.");
          if (isDead) throw new ApiError(0, null);
          return sent;
        },
        alike: read,
        remove: canDelete
          ? async (copy) =>
              void items.splice(
                items.findIndex((item) => item.id === copy),
                1,
              )
          : undefined,
      });
      unconfirmed = undefined;
      return id;
    },
  };
}

type Server = ReturnType<typeof serve>;

const earlier = { id: "old", word: "Thanks", createdAt: "2026-10-05T11:59:50.000Z" };
const failing = (press: Promise<unknown>) => expect(press).rejects.toThrow();

test.each<[string, (server: Server) => Promise<unknown>, string[]]>([
  ["a post is sent once", ({ press }) => press("Thanks"), ["old", "new 1"]],
  [
    "a copy by the browser is removed, and an earlier post stays",
    ({ press }) => press("Thanks", "doubled"),
    ["old", "new 2"],
  ],
  [
    "the same words can be sent again at once",
    async ({ press }) => {
      await press("Thanks");
      await press("Thanks");
    },
    ["old", "new 1", "new 2"],
  ],
  [
    "a post whose response was lost is found on the next press",
    async ({ press }) => {
      await failing(press("Thanks", "dead on the way back"));
      await failing(press("Thanks", "dead"));
      expect(await press("Thanks")).toBe("new 1");
    },
    ["old", "new 1"],
  ],
  [
    "so is one that the server stored after a time-out",
    async ({ press }) => {
      await failing(press("Thanks", "silent"));
      expect(await press("Thanks")).toBe("new 1");
    },
    ["old", "new 1"],
  ],
  [
    "a post isn't sent again while the first response is on its way",
    async ({ press }) => {
      expect(await Promise.all([press("Thanks"), press("Thanks")])).toEqual(["new 1", "new 1"]);
    },
    ["old", "new 1"],
  ],
  [
    "other words are sent after a failed post",
    async ({ press }) => {
      await failing(press("Thanks", "dead on the way back"));
      await press("Thank you");
    },
    ["old", "new 1", "new 2"],
  ],
  [
    "the same words are sent if they are written anew",
    async ({ press, edit }) => {
      await failing(press("Thanks", "dead on the way back"));
      edit();
      await press("Thanks");
    },
    ["old", "new 1", "new 2"],
  ],
  [
    "nothing is removed if earlier posts couldn't be loaded",
    ({ press }) => press("Thanks", "doubled", { isKnownReadable: false }),
    ["old", "new 1", "new 2"],
  ],
  [
    "the first copy is opened if copies can't be deleted",
    async ({ press }) => expect(await press("Thanks", "doubled", { canDelete: false })).toBe("new 1"),
    ["old", "new 1", "new 2"],
  ],
])("%s", async (_case, act, left) => {
  const server = serve([earlier]);
  await act(server);
  await vi.waitFor(() => expect(server.ids()).toEqual(left));
});

test.each([
  ["during the sending", { createdAt: "2026-10-05T12:00:00.000Z" }, false],
  ["during the sending, and has a reply", { createdAt: "2026-10-05T12:00:00.000Z", comments: 1 }, true],
  ["some seconds before", { createdAt: "2026-10-05T11:59:50.000Z" }, true],
  ["after the sent one", { createdAt: "2026-10-05T12:00:01.000Z" }, true],
])("a post with the same words that was created %s", async (_when, other, isLeft) => {
  const server = serve();
  const sending = server.press("Thanks");
  // From another device. The posts that are known have been loaded already.
  server.items.push({ id: "other", word: "Thanks", ...other });
  await sending;
  await new Promise((resolve) => setTimeout(resolve));
  expect(server.ids().includes("other")).toBe(isLeft);
});

test("two windows that send the same words at the same moment don't delete both posts", async () => {
  const { press, ids } = serve();
  vi.resetModules();
  const { sendExactlyOnce: sendThere } = await import("./send-exactly-once.ts");
  await Promise.all([press("Thanks"), press("Thanks", "whole", { sendOnce: sendThere })]);
  await new Promise((resolve) => setTimeout(resolve));
  expect(ids()).toEqual(["new 2"]);
});

test.each([
  [59, ["new 3"]],
  [61, ["new 1", "new 3"]],
])("a post that arrives %i seconds before it is sent again from its draft", async (seconds, left) => {
  const { press, wait, ids } = serve();
  await failing(press("Thanks", "silent"));
  // The first one wasn't found yet, and the browser sends the second one twice.
  wait(seconds * 1000);
  await press("Thanks", "doubled", { isFoundLate: true });
  await vi.waitFor(() => expect(ids()).toEqual(left));
});
