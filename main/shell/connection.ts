import type { Readable, Writable } from "node:stream";
import type { ProtocolMapping } from "devtools-protocol/types/protocol-mapping.js";
import { createEvents } from "./events.ts";

type Commands = ProtocolMapping.Commands;
type Events = ProtocolMapping.Events;

/** A debugging session with the browser itself or with one of its pages. */
export interface Session {
  ask<Name extends keyof Commands>(
    method: Name,
    ...params: Commands[Name]["paramsType"]
  ): Promise<Commands[Name]["returnType"]>;
  /** Sends a command and ignores its failure, which only means that the page was closed. */
  tell<Name extends keyof Commands>(method: Name, ...params: Commands[Name]["paramsType"]): void;
  /** Returns a function that removes the listener. */
  on<Name extends keyof Events>(event: Name, run: (...params: Events[Name]) => void): () => void;
}

export interface Connection extends Session {
  page(sessionId: string): Session;
}

interface Message {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: unknown;
  result?: unknown;
  error?: { message: string };
}

/** The browser closes the pipe if a message is longer. */
const MAX_MESSAGE_BYTES = 100 * 1024 * 1024;
const TOO_LARGE = "This is more than the window can take at once.";

/**
 * Connects to a browser over its two debugging pipes, with JSON messages that end with a zero byte. While the browser is
 * ended on purpose, no command fails, as there is nothing to report.
 */
export function connect(toBrowser: Writable, fromBrowser: Readable, isEnding: () => boolean): Connection {
  const waiting = new Map<number, { resolve(result: unknown): void; reject(error: Error): void }>();
  const events = createEvents<Record<string, unknown[]>>();
  let lastId = 0;
  let isClosed = false;

  readMessages(fromBrowser, ({ id, sessionId = "", method, params, result, error }) => {
    if (id === undefined) {
      return events.emit(`${sessionId} ${method}`, params);
    }
    const caller = waiting.get(id);
    waiting.delete(id);
    if (error) caller?.reject(new Error(error.message));
    else caller?.resolve(result);
  });

  const close = () => {
    isClosed = true;
    for (const { reject } of waiting.values()) reject(new Error("The browser has ended."));
    waiting.clear();
  };
  fromBrowser.on("close", close);
  // Writing to a killed browser fails; the `close` event follows.
  fromBrowser.on("error", () => {});
  toBrowser.on("error", () => {});

  const session = (sessionId: string): Session => {
    const ask = (method: string, params?: unknown) =>
      new Promise<never>((resolve, fail) => {
        const reject = (error: Error) => {
          if (!isEnding()) fail(error);
        };
        if (isClosed) return reject(new Error("The browser has ended."));
        const id = ++lastId;
        const message = `${JSON.stringify({ id, method, params, sessionId: sessionId || undefined })}\0`;
        if (Buffer.byteLength(message) > MAX_MESSAGE_BYTES) return reject(new Error(TOO_LARGE));
        waiting.set(id, { resolve: resolve as (result: unknown) => void, reject });
        toBrowser.write(message);
      });
    return {
      ask,
      tell: (method, ...[params]) => void ask(method, params).catch(() => {}),
      on: (event, run) => events.on(`${sessionId} ${event}`, run as (...params: unknown[]) => void),
    };
  };
  return { ...session(""), page: session };
}

function readMessages(pipe: Readable, receive: (message: Message) => void) {
  let begun: Buffer[] = [];
  pipe.on("data", (chunk: Buffer) => {
    let start = 0;
    for (let end = chunk.indexOf(0); end !== -1; end = chunk.indexOf(0, start)) {
      const message = JSON.parse(Buffer.concat([...begun, chunk.subarray(start, end)]).toString());
      // One microtask for each message, so that an error in one handler doesn't lose the other messages.
      queueMicrotask(() => receive(message));
      begun = [];
      start = end + 1;
    }
    if (start < chunk.length) begun.push(chunk.subarray(start));
  });
}
