import type { Application, Log } from "../main/services/application.ts";
import type { Services } from "../main/shell/interface.ts";

/** A fake `Application` for tests of services, with a page that can call channels and records events. */
export function fakeApplication(
  userData: string,
  settings: Partial<Application> = {},
  services: Partial<Services> = {},
) {
  const channels = new Map<string, (...args: unknown[]) => unknown>();
  const events: unknown[] = [];
  const lines: unknown[][] = [];
  const write = (...values: unknown[]) => lines.push(values);
  const answer = (channel: string, run: (...args: unknown[]) => unknown) => {
    if (channels.has(channel)) throw new Error(`${channel} is answered already`);
    channels.set(channel, run);
  };
  const application = {
    shell: { handle: answer, handleSync: answer, services: { fetch, ...services } },
    log: { debug: write, info: write, log: write, warn: write, error: write },
    mode: "shipping",
    isPackaged: false,
    version: "1.0.0",
    userData,
    folder: process.cwd(),
    apiOrigin: "http://127.0.0.1:1",
    imageApi: "http://127.0.0.1:1/api",
    window: () => ({
      isDestroyed: () => false,
      send: (_event: string, payload: unknown) => events.push(payload),
    }),
    ...settings,
  } as unknown as Application;
  const callSync = (member: { channel: string }, ...args: unknown[]) =>
    channels.get(member.channel)?.(...args);
  const call = async (member: { channel: string }, ...args: unknown[]) => callSync(member, ...args);
  return { application, call, callSync, events, lines };
}

export const silentLog: Log = { debug() {}, info() {}, log() {}, warn() {}, error() {} };
