import { messageOf } from "#common/failure.ts";
import { getUser } from "~/lib/session/session.ts";
import { joinWaitlist } from "~/lib/waitlist.ts";
import { el, icon } from "../../../core/element.ts";
import { openPage } from "../../../core/open-page.ts";
import { setBusy } from "../../../shared/components/ui/busy.ts";
import { field } from "../../../shared/components/ui/field.ts";
import { plainPane, showBesidePane, task, taskHeading } from "../start-frame.ts";

const stage = new URLSearchParams(location.search).get("stage") || "Early Learner";
const goBack = () => history.back();

const contact = el("input", {
  className: "input",
  placeholder: "e.g. 0812 345 6789 or amara@example.com",
  value: getUser()?.phone || getUser()?.email || "",
  oninput: () => showError(""),
});
const message = el("p", { className: "outcome", role: "alert" });
const submit = el("button", { className: "action primary" }, "Join the Waitlist");

document.title = `Join the Waitlist (${stage}) - Vazuzevu`;
showBesidePane(
  plainPane(),
  task(
    false,
    el("button", { className: "icon-button", title: "Back", onclick: goBack }, icon("arrow-left")),
    taskHeading(
      `Vazuzevu for ${stage}`,
      `We're working hard to bring Vazuzevu to ${stage} students across Nigeria. Join the waitlist now and be the first to know when it's ready.`,
    ),
    el(
      "ul",
      { className: "rows" },
      el("li", {}, icon("rocket"), "Get early access — weeks before public launch"),
      el("li", {}, icon("users"), "2,847 students already waiting"),
    ),
    el(
      "form",
      { noValidate: true, onsubmit: join },
      field("Phone number or email", contact),
      message,
      submit,
    ),
    el("button", { className: "link", onclick: goBack }, "Maybe later — go back"),
  ),
);

async function join(submission: SubmitEvent) {
  submission.preventDefault();
  const phoneOrEmail = contact.value.trim();
  if (!phoneOrEmail) return showError("Enter your phone number or email to join.");
  showError("");
  const setIdle = setBusy(submit, "Joining...");
  try {
    const { referralCode, position } = await joinWaitlist(phoneOrEmail, stage, { isAnonymous: true });
    openPage("waitlistDashboard", { referralCode, position: String(position), stage });
  } catch (failure) {
    showError(messageOf(failure) || "Something went wrong. Try again.");
    setIdle();
  }
}

function showError(text: string) {
  message.textContent = text;
}
