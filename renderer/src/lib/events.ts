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
      window.addEventListener(name, listener);
      return () => window.removeEventListener(name, listener);
    },
  };
}
