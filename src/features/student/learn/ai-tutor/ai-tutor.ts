/*
 * Puts the tutor page together around one desk, which holds the conversations and the pending
 * state. The composer, the rail and the thread read from the desk and call its methods; the
 * subscription below then redraws the parts that a change affects. The composer comes first,
 * because the other two are given its functions.
 */
import { stored } from "~/lib/storage/stored.ts";
import { tellThrough } from "~/lib/tell.ts";
import { conversationOf } from "~/lib/tutor/conversations.ts";
import { activeIn, openTutorDesk, setCurrentDesk } from "~/lib/tutor/tutor-desk.ts";
import { el, fill, icon, show } from "../../../../core/element.ts";
import { toast } from "../../../../shared/components/ui/toast.ts";
import { composer } from "./composer.ts";
import { conversationRail } from "./conversation-rail.ts";
import { stopReading } from "./reading-aloud.ts";
import { thread } from "./thread.ts";

/**
 * A missing and an empty parameter both become null, and the header then has no pill.
 */
const subject = new URLSearchParams(location.search).get("subject") || null;
const older = stored.olderTutorMessages.read();
/**
 * A list of one message or none isn't turned into a conversation.
 */
const first = older.length > 1 ? conversationOf(older, Date.now()) : undefined;
const desk = openTutorDesk(subject, first, { asksToSignIn: false });
setCurrentDesk(desk);

tellThrough((_tone, message) => toast(message));

const title = el("h1", { className: "strong" });
const question = composer(desk);
const rail = conversationRail(desk, question.focus);
const messages = thread(desk, question.write);

show(
  el(
    "main",
    { className: "tutor" },
    rail.element,
    el(
      "div",
      { className: "whole" },
      el(
        "header",
        { className: "head" },
        el("span", { className: "avatar", ariaHidden: "true" }, "AI"),
        el("div", { className: "grow" }, title, el("p", { className: "note" }, "Online · Ready to help")),
        subject && el("span", { className: "pill blue" }, subject),
        el(
          "button",
          { className: "icon-button", title: "Clear this conversation", onclick: clear },
          icon("trash-2"),
        ),
      ),
      messages.element,
      question.element,
    ),
  ),
);
// Compares by identity, so changed conversations and messages must be new objects to be noticed.
// The thread is redrawn only if its own messages or the pending state changed.
desk.subscribe((now, before) => {
  if (now.conversations !== before.conversations || now.activeId !== before.activeId) drawNames();
  const [shown, last] = [activeIn(now), activeIn(before)];
  const isSame = shown?.id === last?.id && shown?.messages === last?.messages;
  if (!isSame || now.isPending !== before.isPending) messages.draw();
  question.refresh();
});
drawNames();
messages.draw();
question.focus();

function drawNames() {
  fill(title, activeIn(desk.getState())?.title);
  rail.draw();
}

/**
 * The speech and the attached photo are kept outside the desk, so they have to be ended
 * separately. Typed text stays.
 */
function clear() {
  stopReading();
  question.detach();
  desk.clearConversation();
}
