type Answerer = (...args: unknown[]) => unknown;

/** The handlers that services have registered for pages' calls. */
export function createChannels() {
  const requests = new Map<string, Answerer>();
  const syncRequests = new Map<string, Answerer>();
  const messages = new Map<string, Answerer>();

  const find = (registered: Map<string, Answerer>, channel: string) => {
    const run = registered.get(channel);
    if (!run) throw new Error(`Nothing in the application answers "${channel}".`);
    return run;
  };
  return {
    handle: (channel: string, run: Answerer) => void requests.set(channel, run),
    handleSync: (channel: string, run: Answerer) => void syncRequests.set(channel, run),
    onMessage: (channel: string, run: Answerer) => void messages.set(channel, run),
    answer: async (channel: string, args: unknown[]) => find(requests, channel)(...args),
    answerSync: (channel: string, args: unknown[]) => find(syncRequests, channel)(...args),
    receive: (channel: string, args: unknown[]) => void find(messages, channel)(...args),
  };
}

export type Channels = ReturnType<typeof createChannels>;
