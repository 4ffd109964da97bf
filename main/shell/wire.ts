import type { KeyPress, Rect } from "./interface.ts";

/*
 * The messages between page and main process. JSON would turn undefined arguments into null, which typed channels
 * distinguish, so a list is sent as a record without the undefined ones.
 */

export const packList = (values: readonly unknown[]): string =>
  JSON.stringify({ ...values, length: values.length });

export const unpackList = (text: string): unknown[] => Array.from(JSON.parse(text) as ArrayLike<unknown>);

/** Settings of the bridge script, injected with it. */
export interface PageSettings {
  /** Name of the global function that sends messages to the main process; deleted before page scripts run. */
  binding: string;
  /** Known to the bridge script and the main process only. */
  token: string;
  /** Shortcuts that go to the main process instead of the page: "mod+k". */
  ownKeys: string[];
  isMac: boolean;
}

export type PageMessage =
  | { kind: "request"; id: number; channel: string; args: string; hasMore?: boolean }
  | { kind: "send"; channel: string; args: string }
  | { kind: "key"; key: KeyPress }
  | { kind: "navigation" | "new-window"; url: string }
  | { kind: "bounds"; bounds: Rect };

/** A longer message would freeze the window of an old laptop for seconds. */
export const LONGEST_MESSAGE = 200_000;

/** Binary and long results aren't sent as messages: the page fetches them. Long arguments are sent in parts. */
export type MainMessage =
  | { kind: "answer"; id: number; value?: unknown; toFetch?: "bytes" | "json"; error?: string }
  | { kind: "event"; channel: string; payload?: unknown };

/** Browser functions that the main process calls in the page. */
export interface PageTools {
  readClipboard(): Promise<string>;
  writeClipboard(text: string): Promise<void>;
  /** Opens the file dialog and returns the page's `File`, or null. */
  chooseFile(accept: string): Promise<unknown>;
  /** Fetches the file that the main process has ready, and keeps it for `offerDownload`. */
  fetchFile(): Promise<void>;
  offerDownload(name: string): void;
}

export const SHELL_PATH = "/__shell/";
export const TOKEN_HEADER = "x-shell-token";
