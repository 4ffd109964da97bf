import type { EndedSession } from "~/lib/session/session.ts";
import { presentStudent } from "~/lib/storage/archived-storage.ts";
import { addressOf } from "../../core/address.ts";
import { el } from "../../core/element.ts";
import { dialog } from "../../shared/components/ui/dialog.ts";
import { signInForm } from "./login/sign-in-form.ts";
import { phoneSteps } from "./phone-otp/phone-steps.ts";

/**
 * Signs in within a dialog, so that the student's input on the page is kept. `base` is the relative path to `src`.
 */
export function signInAgain({ email, phone }: EndedSession, base: string, onSignedIn: () => void) {
  const student = presentStudent();
  const box = dialog(
    "Sign in again",
    "This page stays as it is.",
    phone && !email ? phoneSteps(el("p"), finish, phone) : signInForm(finish, email).element,
    el("a", { className: "link", href: addressOf("authMethod", {}, base) }, "Sign in another way"),
  );
  box.onclose = () => box.remove();
  box.showModal();

  function finish() {
    // Another student has signed in, who must not see this page's content.
    if (presentStudent() !== student) return location.assign(addressOf("home", {}, base));
    box.close();
    onSignedIn();
  }
}
