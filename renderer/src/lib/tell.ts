/** How a message is shown is the affair of whoever draws the pages. */
type Show = (tone: keyof typeof tell, message: string, durationMs?: number) => void;

let show: Show = () => {};

/** Says something to the student in passing, on whatever page they are. */
export const tell = {
  success: (message: string, durationMs?: number) => show("success", message, durationMs),
  /** For what didn't go through and can be tried again. */
  warning: (message: string, durationMs?: number) => show("warning", message, durationMs),
  error: (message: string, durationMs?: number) => show("error", message, durationMs),
};

export function tellThrough(toaster: Show) {
  show = toaster;
}
