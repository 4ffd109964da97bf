import { stored } from "~/lib/storage/stored.ts";
import { addressOf } from "../../../core/address.ts";
import { el } from "../../../core/element.ts";
import { cardDeck } from "../card-deck.ts";
import { routeAfterAuth } from "../route-after-auth.ts";
import { AuthService } from "../services/authService.ts";
import { paneHeading, showBesidePane, task, taskHeading, trustedBy } from "../start-frame.ts";
import { signInForm } from "./sign-in-form.ts";

if (stored.setupComplete.read() && AuthService.isAuthenticated()) location.replace(addressOf("home"));
else showPage();

function showPage() {
  const form = signInForm(routeAfterAuth);
  if (new URLSearchParams(location.search).get("registered")) {
    form.showMessage("Account created! Sign in to continue.", true);
  }
  showBesidePane(
    [paneHeading("Master Your Exams.", "Build Your Future."), cardDeck(), trustedBy()],
    task(
      false,
      el(
        "a",
        { className: "link corner", href: addressOf("authMethod") },
        "Choose a different sign-in method",
      ),
      taskHeading("Welcome Back", "Enter details to access your account."),
      el(
        "nav",
        { className: "segmented" },
        el("span", { ariaCurrent: "page" }, "Login"),
        el("a", { href: addressOf("register") }, "Register"),
      ),
      form.element,
    ),
  );
}
