import type { KeyPress, Rect } from "./interface.ts";

/*
 * How values travel between a page and the main process. JSON turns an absent value in a list into
 * null, and the typed channels tell the two apart, so a list travels as a record that leaves it out.
 */

export const packList = (values: readonly unknown[]): string =>
  JSON.stringify({ ...values, length: values.length });

export const unpackList = (text: string): unknown[] => Array.from(JSON.parse(text) as ArrayLike<unknown>);

/** What the shell tells its own half in the page when a document begins. */
export interface PageSettings {
  /** Name of the function through which the page reaches the main process; deleted before page scripts run. */
  binding: string;
  /** Known to the bridge script and the main process only. */
  token: string;
  /** Keys taken before the page sees them: "mod+k". */
  ownKeys: string[];
  isMac: boolean;
}

export type PageMessage =
  | { kind: "request"; id: number; channel: string; args: string }
  | { kind: "send"; channel: string; args: string }
  | { kind: "key"; key: KeyPress }
  | { kind: "navigation" | "new-window"; url: string }
  | { kind: "bounds"; bounds: Rect };

/** An answer of bytes is fetched by the page: they would triple in size on this way. */
export type MainMessage =
  | { kind: "answer"; id: number; value?: unknown; hasBytes?: boolean; error?: string }
  | { kind: "event"; channel: string; payload?: unknown };

/** What the page's browser does for the main process. */
export interface PageTools {
  readClipboard(): Promise<string>;
  writeClipboard(text: string): Promise<void>;
  /** Shows the system's dialog; answers the file as the page knows it, or null. */
  chooseFile(accept: string): Promise<unknown>;
  offerDownload(name: string, content: string): void;
}

export const SHELL_PATH = "/__shell/";
export const TOKEN_HEADER = "x-shell-token";
