/** Time enough on most slow lines; whoever has chosen another page isn't kept from it any longer. */
const LONGEST_STAY_MS = 5000;

/**
 * Once the server has made new tokens, the old ones no longer work: a page that left before they are stored would sign
 * the student out. Whatever page is opened meanwhile therefore waits for them.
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
