/** The signals that parts of a page give each other, each with its one name. */
export const events = {
  signedIn: signal("vazuzevu:signed-in"),
  historyUpdated: signal("vazuzevu:history-updated"),
  syncStatus: signal("vazuzevu:sync-status"),
  openHub: signal("vazuzevu:open-hub"),
  savedQuotes: signal("vazuzevu:saved-quotes"),
};

function signal(name: string) {
  return {
    name,
    send: () => void window.dispatchEvent(new Event(name)),
    /** Answers a function that ends the listening. */
    on(listener: () => void) {
      // The event itself says nothing, and would be taken for what the listener accepts from other callers.
      const hear = () => listener();
      window.addEventListener(name, hear);
      return () => window.removeEventListener(name, hear);
    },
  };
}
