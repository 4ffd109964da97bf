interface Extras {
  durationMs?: number;
  /** Takes the place of an earlier message of the same id. */
  id?: string;
}

/** How a message is shown is the affair of whoever draws the pages. */
type Show = (tone: keyof typeof tell, message: string, extras?: Extras) => void;

let show: Show = () => {};

/** Says something to the student in passing, on whatever page they are. */
export const tell = {
  plain: (message: string, extras?: Extras) => show("plain", message, extras),
  info: (message: string, extras?: Extras) => show("info", message, extras),
  success: (message: string, extras?: Extras) => show("success", message, extras),
  /** For what didn't go through and can be tried again. */
  warning: (message: string, extras?: Extras) => show("warning", message, extras),
  error: (message: string, extras?: Extras) => show("error", message, extras),
};

export function tellThrough(toaster: Show) {
  show = toaster;
}
