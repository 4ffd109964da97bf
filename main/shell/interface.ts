/** What the main process knows of the desktop shell. URLs are the application's own (`app://renderer/…`). */

export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Shell {
  /** False when another instance runs; it hears of this launch, with this process's arguments. */
  requestSingleInstance(): Promise<boolean>;
  registerUrlScheme(scheme: string, command: string[]): Promise<boolean>;
  handle(channel: string, run: (...args: unknown[]) => unknown): void;
  /** The page stands still until the answer, so it may not be a promise. */
  handleSync(channel: string, run: (...args: unknown[]) => unknown): void;
  onMessage(channel: string, run: (...args: unknown[]) => void): void;
  /** Finds and starts the browser, and names it; fails with a sentence that a person can act on. */
  start(): Promise<string>;
  createWindow(options: WindowOptions): Promise<ShellWindow>;
  /** One per run. */
  createUpdateClient(options: UpdateOptions): UpdateClient;
  /** Ends the browser, installs what was downloaded, then resolves; leaves no process behind. */
  quit(): Promise<void>;
  on(event: "all-windows-closed" | "activate" | "browser-gone", run: () => void): () => void;
  on(event: "second-launch", run: (args: string[]) => void): () => void;
  readonly services: Services;
}

export interface ShellOptions {
  userData: string;
  appId: string;
  appName: string;
  icon: string;
  /** Runs before each page, with the means to talk to the main process in its closure. */
  bridgeScript: string;
  /** Answers a request for one of the application's own pages or their files. */
  serve(url: URL): Promise<ServedFile>;
  /** The headers that a page gets with an answer of these origins, or with one of its own files. */
  responseHeaders(url: string, headers: [string, string][]): [string, string][];
  apiOrigins: string[];
  /** No window, for tests and pictures. */
  headless?: boolean;
  /** A loopback port for debugging, 0 for a free one. */
  debugPort?: number;
}

export interface ServedFile {
  type: string;
  body: Uint8Array;
  /** Its address changes with its content, so the browser may keep it for good. */
  isImmutable?: boolean;
}

export interface KeyPress {
  key: string;
  ctrl: boolean;
  meta: boolean;
  alt: boolean;
  shift: boolean;
}

export interface WindowOptions {
  url: string;
  minWidth: number;
  minHeight: number;
  /** Asked once the displays are known. */
  place(workAreas: Rect[]): Partial<Rect> & { maximized?: boolean };
  /** False: the navigation is cancelled, then reported as `navigation-refused`. */
  allowNavigation(url: string): boolean;
  onKey(key: KeyPress): void;
  /** Keys taken before the page sees them: "mod+k", "mod+,". */
  ownKeys: string[];
}

export interface ShellWindow {
  load(url: string): Promise<void>;
  /** Reaches the page's subscribers in the order sent. */
  send(event: string, payload?: unknown): void;
  isLoading(): boolean;
  bounds(): Rect;
  normalBounds(): Rect;
  isMaximized(): boolean;
  isDestroyed(): boolean;
  /** Brings the window before all others, also when it was minimised. */
  focus(): void;
  close(): void;
  on(
    event: "first-paint" | "loaded" | "resize" | "move" | "closing" | "closed" | "page-crashed",
    run: () => void,
  ): () => void;
  on(event: "new-window" | "navigation-refused", run: (url: string) => void): () => void;
}

export interface UpdateOptions {
  /** The folder on the download host that holds the feed and the files. */
  feed: string;
  /** The running one. */
  version: string;
  /** False where the application can't replace itself: then newer versions are only told of. */
  installs: boolean;
  /** On Linux, the one file that the student has. */
  appImage?: string;
  log: Record<"info" | "warn", (...values: unknown[]) => void>;
}

/** Looks for newer versions, and fetches them by itself; what was fetched is installed when the run ends. */
export interface UpdateClient {
  /** The version that the feed offers; null unless it is newer than the running one. */
  check(): Promise<string | null>;
  /** Installs now, for the new version to start as soon as this run has ended. */
  install(): Promise<void>;
  on(event: "available" | "downloaded", run: (version: string) => void): () => void;
  on(event: "progress", run: (percent: number) => void): () => void;
  on(event: "error", run: (failure: Error) => void): () => void;
}

export interface Services {
  openExternal(url: string): Promise<void>;
  notify(title: string, body: string): Promise<boolean>;
  clipboard: { read(): Promise<string>; write(text: string): Promise<void> };
  /**
   * Writes a text to where the student says. A file that it replaces stays whole until the new one is. Null when
   * the dialog was closed; throws when the file could not be written.
   */
  saveFile(options: {
    content: string;
    defaultName: string;
    filters: { name: string; extensions: string[] }[];
  }): Promise<string | null>;
  openDialog(options: { filters: { name: string; extensions: string[] }[] }): Promise<string | null>;
  encryption: {
    available(): boolean;
    encrypt(text: string): Uint8Array;
    decrypt(data: Uint8Array): string;
  };
  /** Fails when the computer has none. */
  machineId(): Promise<string>;
  /** Honours the system's proxy. */
  fetch: typeof globalThis.fetch;
}
