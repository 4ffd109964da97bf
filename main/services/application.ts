import type { Kind, Member } from "../contract.ts";
import type { Shell, ShellWindow } from "../shell/interface.ts";

export type RendererMode = "shipping" | "development" | "legacy";

export type LogLevel = "debug" | "info" | "log" | "warn" | "error";
export type Log = Record<LogLevel, (...values: unknown[]) => void>;

/** The dependencies that every service of the main process gets. */
export interface Application {
  shell: Shell;
  log: Log;
  mode: RendererMode;
  isPackaged: boolean;
  version: string;
  userData: string;
  /** The window is invisible, for tests and pictures. */
  headless: boolean;
  /** The folder that holds `renderer/out`, `build/icon.png` and the shipped bundles. */
  folder: string;
  /** Scheme and host of the product's API in this run. */
  apiOrigin: string;
  /** The address below which question images are downloaded. */
  imageApi: string;
  /** The window, or null before it opens and after it has closed. */
  window(): ShellWindow | null;
}

/** Registers the handler of a bridge member. `run` has to validate the page's arguments. */
export function serve<Result>(
  shell: Shell,
  member: Member<Kind, never, Result>,
  run: (...args: unknown[]) => Result | Promise<Result>,
) {
  if (member.kind === "sync") shell.handleSync(member.channel, run);
  else shell.handle(member.channel, run);
}

/** Sends an event to the page. Without a window it is dropped, not queued. */
export function tell<Payload extends unknown[]>(
  window: ShellWindow | null,
  event: Member<"event", Payload, void>,
  ...payload: Payload
) {
  if (window && !window.isDestroyed()) window.send(event.channel, payload[0]);
}
