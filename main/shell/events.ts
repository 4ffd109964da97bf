type Entries<Values extends unknown[]> = Set<{ run(...values: Values): void }>;

/** A typed event emitter. `on` returns a function that removes the listener. */
export function createEvents<Events extends Record<string, unknown[]>>() {
  const listeners: { [Name in keyof Events]?: Entries<Events[Name]> } = {};
  return {
    on<Name extends keyof Events>(event: Name, run: (...values: Events[Name]) => void) {
      const entry = { run };
      const entries: Entries<Events[Name]> = listeners[event] ?? new Set();
      listeners[event] = entries.add(entry);
      return () => void entries.delete(entry);
    },
    emit<Name extends keyof Events>(event: Name, ...values: Events[Name]) {
      for (const { run } of [...(listeners[event] ?? [])]) run(...values);
    },
  };
}
