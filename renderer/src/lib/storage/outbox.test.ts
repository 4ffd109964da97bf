import { expect, test } from "vitest";
import { drain, enqueue, type Outbox } from "./outbox.ts";
import { list } from "./storage.ts";

test("an item added during an upload waits for the next upload", async () => {
  for (const status of [200, 422, 500]) {
    const outbox: Outbox<string> = {
      stored: list("student", `outbox of a ${status}`, () => true),
      limit: 10,
      identify: (item) => item,
      async send() {
        enqueue(outbox, ["second"]);
        if (status !== 200) throw { status, data: {} };
      },
    };
    enqueue(outbox, ["first"]);
    await drain(outbox);
    expect(outbox.stored.read()).toEqual(status === 500 ? ["second", "first"] : ["second"]);
  }
});
