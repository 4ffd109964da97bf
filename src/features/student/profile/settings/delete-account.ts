/*
 * Deletes the student's account after a confirmation and then clears the data on this computer. A
 * failure is sorted into a refusal by the server, which is just explained, and a request that got
 * no proper answer, for which an e-mail is offered instead. Local data is touched only once the
 * server has confirmed the deletion.
 */
import { auth } from "#common/api/auth.ts";
import { SUPPORT_EMAIL } from "#common/settings.ts";
import { refusalIn } from "~/lib/account/account-phone.ts";
import { forgetStudentHere } from "~/lib/account/reset-account.ts";
import { deletionEmail, whyNotDeleted } from "~/lib/account/security.ts";
import { call } from "~/lib/api/call.ts";
import type { ApiError } from "~/lib/api/client.ts";
import { openOutside } from "~/lib/navigation/open-outside.ts";
import { getUser, isSignedIn } from "~/lib/session/session.ts";
import { addressOf } from "../../../../core/address.ts";
import { ask, say } from "../../../../shared/components/ui/message-box.ts";
import { VorovaduZuz } from "../../../../shared/services/apiClient.ts";
import { sessionProblem } from "../../../../shared/services/end-session.ts";

const QUESTION =
  "Your account and all its data on the server are deleted for good. This cannot be undone. Continue?";

export async function deleteAccount(button: HTMLButtonElement) {
  // Any answer but "remove" ends here, before anything has changed.
  if ((await ask(QUESTION, { remove: "Delete Account", cancel: "Cancel" })) !== "remove") return;
  if (!isSignedIn()) {
    return void say(
      `You need to be logged in to delete your account. If you cannot log in, email ${SUPPORT_EMAIL} and our team will delete it within 48 hours.`,
    );
  }
  button.disabled = true;
  button.textContent = "Deleting…";
  const problem = await requestDeletion();
  // The button stays disabled after a success, since the page is about to be left.
  if (!problem) return leave();
  button.disabled = false;
  button.textContent = "Delete Account";
  if (problem.isRefusal) return void say(problem.message);
  await offerEmail(problem.message);
}

async function leave() {
  // The local data goes before the message, so it is already gone while the student is still
  // reading.
  await forgetStudentHere();
  await say("Your account has been deleted.");
  location.assign(addressOf("carousel"));
}

/**
 * Returns null if the account was deleted. `isRefusal` means that the server said no; after other failures the
 * student can send an e-mail.
 */
async function requestDeletion() {
  try {
    const { success, error } = await call(auth.deleteAccount);
    // The server can also say no in a successful response, for example 200 with success false and
    // "Not today.".
    return success ? null : { isRefusal: true, message: error || "Deletion failed" };
  } catch (failure) {
    const { status, data } = failure as ApiError;
    const { reason, message } = whyNotDeleted(failure);
    // These two reasons come with their own explanation, which has to win over the general
    // messages for the same status.
    if (reason === "reauth" || reason === "wrong_password") return { isRefusal: true, message };
    // Goes from the most specific to the most general: a problem with the session, the server's
    // own words, then a text for the status.
    const why = sessionProblem(failure) ?? refusalIn(failure).error ?? VorovaduZuz.messageFor(status, data);
    // 409 is a refusal. Status 0 (no connection) and 500 are not, so they lead to the offer of an
    // e-mail.
    return { isRefusal: status !== 0 && status < 500, message: why };
  }
}

async function offerEmail(message: string) {
  const answer = await ask(
    `Could not reach the server: ${message}\n\nWould you like to email ${SUPPORT_EMAIL} to request deletion instead?`,
    { cancel: "Cancel", email: "Write the email" },
  );
  // The address is filled in from the stored user; without one the e-mail is still prepared, with
  // an empty text in its place.
  if (answer === "email") openOutside(deletionEmail(getUser()?.email ?? ""));
}
