interface Extras {
  durationMs?: number;
  /** Replaces an earlier message with the same id. */
  id?: string;
}

/** Displays a message; set by the page's frame. */
type Show = (tone: keyof typeof tell, message: string, extras?: Extras) => void;

let show: Show = () => {};
let close = (_message: string) => {};

/** Shows a short message on the current page. */
export const tell = {
  plain: (message: string, extras?: Extras) => show("plain", message, extras),
  info: (message: string, extras?: Extras) => show("info", message, extras),
  success: (message: string, extras?: Extras) => show("success", message, extras),
  /** For failures that can be retried. */
  warning: (message: string, extras?: Extras) => show("warning", message, extras),
  error: (message: string, extras?: Extras) => show("error", message, extras),
};

/** Closes a message early because it no longer holds. */
export const stopTelling = (message: string) => close(message);

/** Pages whose messages can't be closed early leave out `closeMessage`. */
export function tellThrough(showMessage: Show, closeMessage = (_message: string) => {}) {
  show = showMessage;
  close = closeMessage;
}
