import { parseUrl } from "#common/parse-url.ts";
import type { PageMessage } from "../wire.ts";

/** Keeps the window on the application's own pages, and reports links that lead elsewhere. */
export function guardLinks(post: (message: PageMessage) => void) {
  const navigation = (globalThis as unknown as { navigation: EventTarget }).navigation;
  navigation.addEventListener("navigate", (event) => {
    const { url } = (event as Event & { destination: { url: string } }).destination;
    if (isOwn(url) || !event.cancelable) return;
    event.preventDefault();
    post({ kind: "navigation", url });
  });

  // Bubble phase, so that a page's own handlers run first.
  for (const type of ["click", "auxclick"] as const) addEventListener(type, (event) => onClick(event, post));

  for (const type of ["dragover", "drop"] as const) {
    addEventListener(type, (event) => {
      if (event.defaultPrevented) return;
      event.preventDefault();
      if (event.dataTransfer) event.dataTransfer.dropEffect = "none";
    });
  }

  addEventListener("contextmenu", (event) => {
    if (!isTextField(event.target)) event.preventDefault();
  });
}

const isOwn = (url: string) => parseUrl(url)?.origin === location.origin;

function onClick(event: MouseEvent, post: (message: PageMessage) => void) {
  const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement && node.href);
  if (event.defaultPrevented || event.button > 1 || !(link instanceof HTMLAnchorElement)) return;
  const opensWindow =
    (link.target && !["_self", "_top", "_parent"].includes(link.target)) ||
    event.button === 1 ||
    event.ctrlKey ||
    event.shiftKey ||
    event.altKey ||
    event.metaKey;
  // Links to files raise no `navigate` event.
  if (!opensWindow && link.protocol !== "file:") return;
  event.preventDefault();
  post({ kind: opensWindow ? "new-window" : "navigation", url: link.href });
}

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches("input, textarea"));
