interface Extras {
  durationMs?: number;
  /** Replaces an earlier message with the same id. */
  id?: string;
}

/** Displays a message; set by the page's frame. */
type Show = (tone: keyof typeof tell, message: string, extras?: Extras) => void;

let show: Show = () => {};

/** Shows a short message on the current page. */
export const tell = {
  plain: (message: string, extras?: Extras) => show("plain", message, extras),
  info: (message: string, extras?: Extras) => show("info", message, extras),
  success: (message: string, extras?: Extras) => show("success", message, extras),
  /** For failures that can be retried. */
  warning: (message: string, extras?: Extras) => show("warning", message, extras),
  error: (message: string, extras?: Extras) => show("error", message, extras),
};

export function tellThrough(toaster: Show) {
  show = toaster;
}
