import { setTimeout as pause } from "node:timers/promises";
import { toBrowserUrl } from "./addresses.ts";
import { type Browser, hostBrowser, profileIn } from "./browser.ts";
import { createChannels } from "./channels.ts";
import type { Session } from "./connection.ts";
import { createEvents } from "./events.ts";
import type { Shell, ShellOptions, WindowOptions } from "./interface.ts";
import { createPageLink, type PageReport } from "./page-link.ts";
import { settlePermissions } from "./permissions.ts";
import { interceptRequests } from "./requests.ts";
import { createEncryption, systemKeychain } from "./services/encryption.ts";
import { fileDialogs } from "./services/file-dialogs.ts";
import { machineId } from "./services/machine-id.ts";
import { notify } from "./services/notify.ts";
import { openExternal } from "./services/open-external.ts";
import { proxyFetch } from "./services/proxy-fetch.ts";
import { registerUrlScheme } from "./services/url-scheme.ts";
import { requestSingleInstance } from "./single-instance.ts";
import { createUpdateClient, type HostedUpdateClient } from "./updates/update-client.ts";
import { type HostedWindow, hostWindow } from "./window.ts";

/** Much longer than the slowest computer needs. */
const OPENING_LIMIT_MS = 60_000;
const LAST_WORK_LIMIT_MS = 10_000;

type ShellEvents = Record<"all-windows-closed" | "activate" | "browser-gone", []> &
  Record<"second-launch", [args: string[]]>;

interface Page {
  session: Session;
  targetId: string;
}

/** Implements the desktop shell with the Chromium-based browser that is installed on the computer. */
export function createShell(options: ShellOptions): Shell {
  const channels = createChannels();
  const link = createPageLink(channels);
  const events = createEvents<ShellEvents>();
  const host = hostBrowser(options);
  let browser: Browser | null = null;
  let page: Page | null = null;
  let window: HostedWindow | null = null;
  /** Resolves once the bridge script is set up. */
  let opening: Promise<HostedWindow> | null = null;
  let expectPage: ((page: Page) => void) | null = null;
  let updates: HostedUpdateClient | null = null;
  let quitting: Promise<void> | null = null;
  let lastWork = async () => {};
  /** Aborted if this process has to end soon, or needs no update. */
  const patience = new AbortController();

  async function start() {
    browser = await host.start();
    browser.onGone(() => {
      forgetWindow();
      browser = null;
      if (!quitting) events.emit("browser-gone");
    });
    browser.on("Target.attachedToTarget", ({ sessionId, targetInfo: { type, targetId } }) => {
      const session = (browser as Browser).page(sessionId);
      if (type === "page" && expectPage) return expectPage({ session, targetId });
      if (type === "page") refuseWindow(targetId);
      session.tell("Runtime.runIfWaitingForDebugger");
    });
    browser.on("Target.targetDestroyed", ({ targetId }) => {
      if (targetId !== page?.targetId) return;
      forgetWindow();
      events.emit("all-windows-closed");
    });
    await Promise.all([
      interceptRequests(browser, options, link, {
        ready: () => opening,
        isMainFrame: (frameId) => !page || frameId === page.targetId,
        permits: (url) => window?.permits(url) ?? true,
      }),
      browser.ask("Browser.setDownloadBehavior", { behavior: "default", eventsEnabled: true }),
      browser.ask("Target.setDiscoverTargets", { discover: true }),
      browser.ask("Target.setAutoAttach", { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }),
    ]);
    return browser.product;
  }

  async function openWindow(browser: Browser, wanted: WindowOptions) {
    const opened = new Promise<Page>((resolve) => {
      expectPage = resolve;
    });
    browser.openWindow(toBrowserUrl(wanted.url));
    page = await Promise.race([opened, pause(OPENING_LIMIT_MS, null, { ref: false })]);
    expectPage = null;
    if (!page) throw new Error("The browser did not open a window for Vazuzevu: please start it again.");
    const { session, targetId } = page;
    const settings = { ownKeys: wanted.ownKeys, isMac: process.platform === "darwin" };
    const onReport = (report: PageReport) => window?.report(report);
    session.on("Target.attachedToTarget", ({ sessionId }) => {
      const frame = browser.page(sessionId);
      void link.attachFrame(frame, options.bridgeScript, settings, onReport).catch(() => {});
      frame.tell("Runtime.runIfWaitingForDebugger");
    });
    const [hosted] = await Promise.all([
      hostWindow(browser, session, targetId, wanted, link.send),
      settlePermissions(browser, new URL(toBrowserUrl(wanted.url)).origin, options.apiOrigins),
      session.ask("Page.setLifecycleEventsEnabled", { enabled: true }),
      link.attach(session, options.bridgeScript, settings, onReport),
      session.ask("Target.setAutoAttach", {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        // The browser session already attaches to pages; with a second attachment they would wait forever.
        filter: [{ type: "page", exclude: true }, { type: "tab", exclude: true }, {}],
      }),
      session.ask("Runtime.runIfWaitingForDebugger"),
    ]);
    window = hosted;
    return window;
  }

  /** Closes a window that the application didn't open. On macOS, a click on the browser's dock icon opens one. */
  function refuseWindow(targetId: string) {
    browser?.tell("Target.closeTarget", { targetId });
    if (!window) events.emit("activate");
  }

  function forgetWindow() {
    const closed = window;
    window = null;
    page = null;
    opening = null;
    closed?.hasClosed();
  }

  async function end(installsUpdate: boolean) {
    await host.end();
    await Promise.race([lastWork(), pause(LAST_WORK_LIMIT_MS, undefined, { ref: false })]);
    if (!installsUpdate) return;
    await updates?.catchUp(patience.signal);
    await updates?.finish();
  }

  return {
    handle: channels.handle,
    handleSync: channels.handleSync,
    onMessage: channels.onMessage,
    on: events.on,
    start,
    createWindow(wanted) {
      if (!browser) throw new Error("The window needs a browser that has started.");
      opening = openWindow(browser, wanted);
      return opening;
    },
    createUpdateClient(wanted) {
      updates = createUpdateClient(wanted, { userData: options.userData, fetch: proxyFetch });
      return updates;
    },
    quit({ installsUpdate } = { installsUpdate: true }) {
      quitting ??= end(installsUpdate);
      return quitting;
    },
    hurry: () => patience.abort(),
    beforeEnd(run) {
      lastWork = run;
    },
    requestSingleInstance: () =>
      requestSingleInstance(options.userData, (args) => {
        // The new start takes over as soon as this process has ended.
        if (quitting) patience.abort();
        else events.emit("second-launch", args);
        return !quitting;
      }),
    registerUrlScheme: (scheme, command) => registerUrlScheme(options, scheme, command),
    services: {
      ...fileDialogs(() => browser as Browser, link, profileIn(options.userData)),
      openExternal,
      notify: (title, body) => notify(options, title, body),
      clipboard: {
        read: async () => String((await link.havePage("readClipboard")).result.value),
        write: async (text) => void (await link.havePage("writeClipboard", text)),
      },
      encryption: createEncryption(() => systemKeychain(options.appId)),
      machineId,
      fetch: proxyFetch,
    },
  };
}
