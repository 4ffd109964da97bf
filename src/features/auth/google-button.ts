import { GOOGLE_MARK } from "~/lib/account/google-mark.ts";
import { startOAuth } from "~/lib/account/google-sign-in.ts";
import { el, svg } from "../../core/element.ts";
import { failureTextWith } from "./failure-text.ts";

/** Opens the sign-in page in the system's browser. `onSignedIn` runs when the student has returned from it. */
export function googleButton(showError: (text: string) => void, onSignedIn: () => void) {
  const handleGoogleAuth = () =>
    startOAuth((result) => (result.ok ? onSignedIn() : showError(result.error)), {
      explain: failureTextWith({ refused: "Sign-in failed." }),
    }).catch(() => showError("Your browser could not be opened."));

  return el(
    "button",
    { type: "button", className: "action", onclick: handleGoogleAuth },
    svg(
      "svg",
      { width: 20, height: 20, viewBox: "0 0 24 24", "aria-hidden": "true" },
      GOOGLE_MARK.map((path) => svg("path", path)),
    ),
    "Google",
  );
}
