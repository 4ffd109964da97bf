/*
 * Puts together the account section: the password form, a link to the school page, and the two
 * destructive actions. Resetting clears the data on this computer and leads back to setup, whereas
 * deleting is handed to deleteAccount, which also involves the server.
 */
import { clearStorage } from "~/lib/account/reset-account.ts";
import { addressOf } from "../../../../core/address.ts";
import { el } from "../../../../core/element.ts";
import { ask } from "../../../../shared/components/ui/message-box.ts";
import { changePassword } from "./change-password.ts";
import { deleteAccount } from "./delete-account.ts";

/**
 * Kept in a constant because deleteAccount disables and relabels this very button while it works.
 * The click handler runs later, when the constant is set.
 */
const remove = el(
  "button",
  { className: "action danger", onclick: () => deleteAccount(remove) },
  "Delete Account",
);

export const security = el(
  "section",
  {},
  el("h2", { className: "title" }, "Security & Account"),
  changePassword,
  el(
    "section",
    { className: "part" },
    el("h3", { className: "lead" }, "My School"),
    el("p", { className: "quiet" }, "Notices, homework and mock exams from your school."),
    el("a", { className: "action", href: addressOf("mySchool") }, "Open My School"),
  ),
  el(
    "section",
    { className: "part" },
    el("h3", { className: "lead" }, "Danger Zone"),
    el("p", { className: "quiet" }, "This will clear all your local data and return to setup."),
    el("button", { className: "action danger", onclick: resetAccount }, "Reset & Clear Data"),
    el(
      "p",
      { className: "quiet" },
      "Deleting your account removes it and all its data on the server for good. This cannot be undone.",
    ),
    remove,
  ),
);

async function resetAccount() {
  const answer = await ask(
    "This will clear all your study data and return you to the setup screen. Are you sure?",
    { clear: "Clear Data", cancel: "Cancel" },
  );
  if (answer !== "clear") return;
  // Clearing has to finish before the page changes, or setup could open while old data is still
  // there.
  await clearStorage();
  location.assign(addressOf("setup"));
}
