import { setImmediate } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { createChannels } from "./channels.ts";
import type { Session } from "./connection.ts";
import { linkToMain } from "./page/link.ts";
import { createPageLink } from "./page-link.ts";
import { LONGEST_MESSAGE } from "./wire.ts";

const LONG = "é".repeat(LONGEST_MESSAGE);

test("long results arrive like short ones, and errors as errors", async () => {
  const { channels, loadPage } = await start();
  const page = loadPage();
  // Long arguments arrive in parts.
  channels.handle("repeat", (text) => text);
  expect(await page.request("repeat", [LONG])).toBe(LONG);
  const results = [[LONG], LONG, null, undefined, new Uint8Array([0, 200])];
  channels.handle("get", (at) => results[Number(at)]);
  channels.handle("fail", () => {
    throw new Error(LONG);
  });
  expect(await Promise.all(results.map((_, at) => page.request("get", [at])))).toEqual(results);
  await expect(page.request("fail", [])).rejects.toThrow(LONG);
});

test("a page doesn't get a long result that the page before it asked for", async () => {
  const { channels, loadPage } = await start();
  const finish: ((result: string) => void)[] = [];
  channels.handle("get", () => new Promise((resolve) => finish.push(resolve)));
  void loadPage().request("get", []);
  const result = loadPage().request("get", []);
  finish[1]?.(`new ${LONG}`);
  finish[0]?.(`old ${LONG}`);
  expect(await result).toBe(`new ${LONG}`);
});

/** Connects pages with the main process through a simulated browser. */
async function start() {
  const channels = createChannels();
  const main = createPageLink(channels);
  const listeners = new Map<string, (event: object) => void>();
  const pages: ((text: string) => void)[] = [];
  let name = "";
  const session = {
    on: (event: string, run: (event: object) => void) => listeners.set(event, run),
    async ask(method: string, options?: { name: string; objectId: string; arguments: { value: string }[] }) {
      if (method === "Runtime.addBinding") name = options?.name ?? "";
      if (method === "Runtime.callFunctionOn")
        pages[Number(options?.objectId)]?.(options?.arguments[0]?.value ?? "");
    },
  };
  await main.attach(session as unknown as Session, "", { ownKeys: [], isMac: false }, () => {});

  vi.stubGlobal("fetch", async (url: string) => {
    await setImmediate();
    const bytes = main.takeBytes(Number(url.split("/").at(-1)));
    return new Response(bytes && Buffer.from(bytes));
  });
  function loadPage() {
    const executionContextId = pages.length;
    vi.spyOn(console, "debug").mockImplementation((value, receive) => {
      pages.push(receive);
      const args = [{ value }, { objectId: String(executionContextId) }, { objectId: "tools" }];
      listeners.get("Runtime.consoleAPICalled")?.({ type: "debug", args, executionContextId });
    });
    return linkToMain(
      (message) =>
        listeners.get("Runtime.bindingCalled")?.({
          name,
          payload: JSON.stringify(message),
          executionContextId,
        }),
      { token: main.token, binding: name, ownKeys: [], isMac: false },
    );
  }
  return { channels, loadPage };
}
