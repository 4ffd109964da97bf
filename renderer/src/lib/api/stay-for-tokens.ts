/** How long navigation is delayed at most, which is enough on most slow connections. */
const LONGEST_STAY_MS = 5000;

/**
 * Delays navigation until renewed tokens are stored. The old ones stop working when the server creates new ones, so
 * leaving the page before would sign the student out.
 */
export function stayForTokens(arrival: Promise<unknown>) {
  const { navigation } = window;
  if (!navigation) return;
  let leave = () => {};

  function hold(event: NavigateEvent) {
    const { url, sameDocument } = event.destination;
    if (!event.cancelable || sameDocument || event.downloadRequest !== null) return;
    event.preventDefault();
    leave = () => (event.navigationType === "push" ? location.assign(url) : location.replace(url));
  }
  navigation.addEventListener("navigate", hold);
  void Promise.race([arrival, new Promise((over) => setTimeout(over, LONGEST_STAY_MS))]).then(() => {
    navigation.removeEventListener("navigate", hold);
    leave();
  });
}
