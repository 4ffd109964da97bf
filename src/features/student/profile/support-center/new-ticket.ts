import { support } from "#common/api/support.ts";
import { messageOf } from "#common/failure.ts";
import { call } from "~/lib/api/call.ts";
import { isSignedIn } from "~/lib/session/session.ts";
import { createTicket, osInfo } from "~/lib/support/tickets.ts";
import { addressOf } from "../../../../core/address.ts";
import { el, fill, show } from "../../../../core/element.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";
import { backButton, pageHead } from "../../../../shared/components/ui/page-head.ts";
import { pills } from "../../../../shared/components/ui/pills.ts";
import { sessionProblem } from "../../../../shared/services/end-session.ts";
import { attachedFiles } from "./attached-files.ts";

const readCategories = async () => (await call(support.categories, { isAnonymous: true })).categories;
type Category = Awaited<ReturnType<typeof readCategories>>[number];

let categoryId: Category["id"] | null = null;

const categories = el("div", { hidden: true });
const subject = el("input", { className: "input", placeholder: "Brief summary of the issue" });
const details = el("textarea", {
  className: "input",
  rows: 5,
  placeholder: "Tell us what happened — the more detail, the faster we can help.",
});
const attached = attachedFiles();
const error = el("p", { className: "notice wrong", role: "alert", hidden: true });
const button = el("button", { className: "action primary" }, "Submit Ticket");

show(
  el(
    "main",
    { className: "page" },
    pageHead(backButton(), "New Support Ticket", ""),
    el(
      "form",
      { className: "fields", onsubmit: submit },
      categories,
      el("label", { className: "field" }, el("span", { className: "label" }, "Subject"), subject),
      el("label", { className: "field" }, el("span", { className: "label" }, "Details"), details),
      attached.element,
      el(
        "details",
        {},
        el("summary", { className: "label quiet" }, "Diagnostic info attached"),
        el("p", { className: "note" }, `Platform: desktop · OS: ${osInfo()}`),
      ),
      error,
      button,
    ),
  ),
);
// If the categories can't be loaded, the ticket is sent without one.
readCategories()
  .then(showCategories)
  .catch(() => {});

function showCategories(known: Category[]) {
  if (known.length === 0) return;
  const names = known.map(({ name }) => name);
  // Pressing the chosen category again removes it, because a category is optional.
  const choice = pills("What's this about?", names, "", (name) => {
    const { id = null } = known.find((category) => category.name === name) ?? {};
    categoryId = id === categoryId ? null : id;
    choice.mark(categoryId === null ? "" : name);
  });
  categories.append(choice.element);
  categories.hidden = false;
}

async function submit(submission: SubmitEvent) {
  submission.preventDefault();
  const report = { subject: subject.value.trim(), message: details.value.trim(), categoryId };
  if (!report.subject || !report.message) return refuse("Please fill in both a subject and details.");
  if (!isSignedIn()) return refuse("Please sign in to submit a ticket.");
  error.hidden = true;
  button.disabled = true;
  fill(button, "Submitting…");
  try {
    const { id, unsent } = await createTicket(report, attached.files());
    if (unsent.length > 0) await say(`Your ticket was sent, but without ${unsent.join(", ")}.`);
    location.assign(addressOf("ticket", { id }));
  } catch (failure) {
    refuse(sessionProblem(failure) || messageOf(failure) || "Something went wrong — please try again.");
    button.disabled = false;
    fill(button, "Submit Ticket");
  }
}

function refuse(reason: string) {
  fill(error, reason);
  error.hidden = false;
}
