type Handler = (...args: unknown[]) => unknown;

/** The handlers that services have registered for pages' calls. */
export function createChannels() {
  const requests = new Map<string, Handler>();
  const syncRequests = new Map<string, Handler>();
  const messages = new Map<string, Handler>();

  const find = (registered: Map<string, Handler>, channel: string) => {
    const run = registered.get(channel);
    if (!run) throw new Error(`Nothing in the application answers "${channel}".`);
    return run;
  };
  return {
    handle: (channel: string, run: Handler) => void requests.set(channel, run),
    handleSync: (channel: string, run: Handler) => void syncRequests.set(channel, run),
    onMessage: (channel: string, run: Handler) => void messages.set(channel, run),
    call: async (channel: string, args: unknown[]) => find(requests, channel)(...args),
    callSync: (channel: string, args: unknown[]) => find(syncRequests, channel)(...args),
    receive: (channel: string, args: unknown[]) => void find(messages, channel)(...args),
  };
}

export type Channels = ReturnType<typeof createChannels>;
