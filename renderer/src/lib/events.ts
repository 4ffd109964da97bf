/** Events between parts of a page. */
export const events = {
  signedIn: signal("vazuzevu:signed-in"),
  historyUpdated: signal("vazuzevu:history-updated"),
  /** The learning log has changed, also by answers from other computers. */
  answersRecorded: signal("vazuzevu:answers-recorded"),
  /** Something got no answer from the server and waits for another try. */
  unanswered: signal("vazuzevu:unanswered"),
  openHub: signal("vazuzevu:open-hub"),
  savedQuotes: signal("vazuzevu:saved-quotes"),
};

function signal(name: string) {
  return {
    name,
    send: () => void window.dispatchEvent(new Event(name)),
    /** Returns a function that removes the listener. */
    on(listener: () => void) {
      // Without the event object, which listeners could take for their own optional argument.
      const hear = () => listener();
      window.addEventListener(name, hear);
      return () => window.removeEventListener(name, hear);
    },
  };
}
