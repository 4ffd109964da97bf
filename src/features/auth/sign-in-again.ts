import type { EndedSession } from "~/lib/session/session.ts";
import { presentStudent } from "~/lib/storage/archived-storage.ts";
import { addressOf } from "../../core/address.ts";
import { el } from "../../core/element.ts";
import { dialog } from "../../shared/components/ui/dialog.ts";
import { signInForm } from "./login/sign-in-form.ts";
import { phoneSteps } from "./phone-otp/phone-steps.ts";

/** Signs in over the page, so that whatever is typed there stays. `base` is the way to the folder of all pages. */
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
    // What is on the page belongs to the student before.
    if (presentStudent() !== student) return location.assign(addressOf("home", {}, base));
    box.close();
    onSignedIn();
  }
}
