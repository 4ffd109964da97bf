import type { Application } from "./application.ts";

/** The application as its services see it, with a page that calls channels and collects events. For tests. */
export function fakeApplication(userData: string, settings: Partial<Application> = {}) {
  const channels = new Map<string, (...args: unknown[]) => unknown>();
  const events: unknown[] = [];
  const lines: unknown[][] = [];
  const write = (...values: unknown[]) => lines.push(values);
  const answer = (channel: string, run: (...args: unknown[]) => unknown) => channels.set(channel, run);
  const application = {
    shell: { handle: answer, handleSync: answer, services: { fetch } },
    log: { debug: write, info: write, log: write, warn: write, error: write },
    mode: "shipping",
    isPackaged: false,
    version: "1.0.0",
    userData,
    folder: process.cwd(),
    apiOrigin: "http://127.0.0.1:1",
    window: () => ({
      isDestroyed: () => false,
      send: (_event: string, payload: unknown) => events.push(payload),
    }),
    ...settings,
  } as unknown as Application;
  const call = async (member: { channel: string }, ...args: unknown[]) =>
    channels.get(member.channel)?.(...args);
  return { application, call, events, lines };
}
