import { routeAfterAuth } from "~/lib/account/auth-flow.ts";
import { pathTo } from "~/lib/navigation/pages.ts";
import { addressOf } from "../../../core/address.ts";
import { el, icon } from "../../../core/element.ts";
import { openPage } from "../../../core/open-page.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";
import { phoneSteps } from "./phone-steps.ts";

const steps = phoneSteps(
  taskHeading(
    ["Enter your", el("br"), "phone number"],
    "We'll use this to set up your account — no code needed.",
  ),
  openFirstPage,
);

showBesidePane(
  plainPane(),
  task(
    false,
    el("a", { className: "icon-button", href: addressOf("authMethod"), title: "Back" }, icon("arrow-left")),
    steps,
  ),
);
steps.querySelector("input")?.focus();

/** Skips the set-up if the student has completed it before, on this computer or another one. */
async function openFirstPage() {
  const { path } = await routeAfterAuth();
  openPage(path === pathTo("home") ? "home" : "profileComplete");
}
