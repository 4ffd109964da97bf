import { randomUUID } from "node:crypto";
import { messageOf } from "#common/failure.ts";
import type { Channels } from "./channels.ts";
import type { Session } from "./connection.ts";
import { type MainMessage, type PageMessage, type PageSettings, type PageTools, unpackList } from "./wire.ts";

export type PageReport = Exclude<PageMessage, { kind: "request" | "send" }>;

type ScriptSettings = Omit<PageSettings, "binding" | "token">;

/** The main process's end of the road to the pages: a new document in the window, a new far end. */
export function createPageLink(channels: Channels) {
  const token = randomUUID();
  const binding = `shell${token.replaceAll("-", "")}`;
  const bytesToFetch = new Map<number, Uint8Array>();
  let page: Session | null = null;
  /** What the page's script has handed over, and the scope that it lives in. */
  let farEnd: { receive: string; tools: string; context: number } | null = null;

  async function post(message: MainMessage, to = farEnd) {
    if (!page || !to) return;
    await page.ask("Runtime.callFunctionOn", {
      objectId: to.receive,
      functionDeclaration: "function (text) { this(text); }",
      arguments: [{ value: JSON.stringify(message) }],
      silent: true,
    });
  }

  async function answer({ id, channel, args }: PageMessage & { kind: "request" }) {
    const asker = farEnd;
    try {
      const value = await channels.answer(channel, unpackList(args));
      const hasBytes = value instanceof Uint8Array;
      if (hasBytes) bytesToFetch.set(id, value);
      await post({ kind: "answer", id, ...(hasBytes ? { hasBytes } : { value }) }, asker);
    } catch (error) {
      // A page that has gone meanwhile needs no answer.
      await post({ kind: "answer", id, error: messageOf(error) }, asker).catch(() => {});
    }
  }

  const inject = (to: Session, script: string, settings: ScriptSettings) =>
    Promise.all([
      to.ask("Page.enable"),
      to.ask("Runtime.enable"),
      to.ask("Runtime.addBinding", { name: binding }),
      to.ask("Page.addScriptToEvaluateOnNewDocument", {
        source: `((PAGE_SETTINGS) => {${script}\n})(${JSON.stringify({ ...settings, binding, token })})`,
      }),
    ]);

  return {
    token,
    /** Puts the bridge script, and what only it may know, into every document that the page will show. */
    async attach(
      to: Session,
      script: string,
      settings: ScriptSettings,
      onReport: (report: PageReport) => void,
    ) {
      page = to;
      farEnd = null;
      to.on("Runtime.consoleAPICalled", ({ type, args: [first, receive, tools], executionContextId }) => {
        if (type !== "debug" || first?.value !== token || !receive?.objectId || !tools?.objectId) return;
        farEnd = { receive: receive.objectId, tools: tools.objectId, context: executionContextId };
        bytesToFetch.clear();
      });
      to.on("Runtime.bindingCalled", ({ name, payload, executionContextId }) => {
        if (name !== binding) return;
        const message = JSON.parse(payload) as PageMessage;
        // Frames inside the page may report a key, and nothing else.
        if (executionContextId !== farEnd?.context && message.kind !== "key") return;
        if (message.kind === "request") void answer(message);
        else if (message.kind === "send") channels.receive(message.channel, unpackList(message.args));
        else onReport(message);
      });
      await inject(to, script, settings);
    },
    /**
     * A frame of a foreign site: it reports the application's keys, as the focus may be in it, and the
     * links that the student clicks there.
     */
    async attachFrame(
      to: Session,
      script: string,
      settings: ScriptSettings,
      onReport: (report: PageReport) => void,
    ) {
      to.on("Runtime.bindingCalled", ({ name, payload }) => {
        const message = JSON.parse(payload) as PageMessage;
        if (name === binding && message.kind === "key") onReport(message);
      });
      to.on("Page.windowOpen", ({ url, userGesture }) => {
        if (userGesture) onReport({ kind: "new-window", url });
      });
      await inject(to, script, settings);
    },
    send: (channel: string, payload: unknown) =>
      void post({ kind: "event", channel, payload }).catch(() => {}),
    /** Answers a call that the page stands still for; always JSON, as the page reads it either way. */
    answerSync(channel: string, args: string) {
      try {
        return JSON.stringify({ value: channels.answerSync(channel, unpackList(args)) });
      } catch (error) {
        return JSON.stringify({ error: messageOf(error) });
      }
    },
    /** Has the page do something, as if the student had asked it to. */
    async havePage<Name extends keyof PageTools>(name: Name, ...args: Parameters<PageTools[Name]>) {
      if (!page || !farEnd) throw new Error("The window has no page that could do this.");
      const { result, exceptionDetails } = await page.ask("Runtime.callFunctionOn", {
        objectId: farEnd.tools,
        functionDeclaration: "function (name, ...args) { return this[name](...args); }",
        arguments: [name, ...args].map((value) => ({ value })),
        awaitPromise: true,
        userGesture: true,
      });
      if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
      return { page, result };
    },
    takeBytes(id: number) {
      const bytes = bytesToFetch.get(id);
      bytesToFetch.delete(id);
      return bytes;
    },
  };
}

export type PageLinkToMain = ReturnType<typeof createPageLink>;
