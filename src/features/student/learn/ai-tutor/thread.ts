/*
 * Draws the active conversation: questions as plain text, replies as rich text with buttons, then
 * a sign of writing or some starter prompts. A drawing refills the whole thread, but takes the
 * rendered replies from a cache by message. Ratings are kept in the storage, and a row of buttons
 * redraws itself when one changes.
 */
import { stored } from "~/lib/storage/stored.ts";
import type { TutorMessage } from "~/lib/tutor/conversations.ts";
import { setFeedback } from "~/lib/tutor/feedback.ts";
import { SUGGESTIONS } from "~/lib/tutor/suggestions.ts";
import { activeIn, shownLength, type TutorDesk } from "~/lib/tutor/tutor-desk.ts";
import { copyText } from "~/lib/words/share-text.ts";
import { type Child, el, fill, icon } from "../../../../core/element.ts";
import type { IconName } from "../../../../core/icon-names.ts";
import { replyText } from "../../../../core/rich-text.ts";
import { speakerButton } from "./reading-aloud.ts";

/** The messages of a conversation. `onSuggest` receives the starter prompt that the student chose. */
export function thread(desk: TutorDesk, onSuggest: (text: string) => void) {
  const element = el("div", { className: "thread" });

  function draw() {
    const state = desk.getState();
    const { isPending } = state;
    // Fewer messages may be shown than are stored: a reply being regenerated is hidden but kept
    // until the new one arrives. The cut is at the end, so `place` is also the index in the full
    // conversation.
    const messages = activeIn(state)?.messages.slice(0, shownLength(state)) ?? [];
    fill(
      element,
      messages.map((message, place) => {
        if (message.role === "user") return question(message);
        // While a reply is pending there are no buttons, so a second regeneration can't be started
        // from here.
        const hasActions = message.content && !isPending;
        return el(
          "article",
          { className: "reply" },
          textOf(message),
          hasActions && actions(message, () => void desk.regenerate(place)),
        );
      }),
      isPending && typing(),
      messages.length <= 1 && !isPending && suggestions(onSuggest),
    );
    // Waits for the next frame, then scrolls to the newest message. Where elements have no
    // scrollTo, this does nothing.
    requestAnimationFrame(() => element.scrollTo?.(0, element.scrollHeight));
  }
  return { element, draw };
}

const question = ({ imageUri, content }: TutorMessage) =>
  el(
    "div",
    { className: "message" },
    imageUri && el("img", { src: imageUri, alt: "Attached image" }),
    el("p", { className: "words" }, content),
  );

/** Cache of rendered messages: long conversations have hundreds of formulas, and a message never changes. */
const texts = new WeakMap<TutorMessage, HTMLElement[]>();

/**
 * Returns the same elements on each drawing, so a speaker button keeps its state while its reply
 * is read. The key is the message object: changed content needs a new object, or the old text
 * stays.
 */
function textOf(message: TutorMessage) {
  const known = texts.get(message);
  if (known) return known;
  const { content, imageUri } = message;
  // A reply without content gets no speaker button.
  const parts = [
    sender(content && speakerButton(content)),
    ...(imageUri ? [el("img", { src: imageUri, alt: "Attached image" })] : []),
    replyText(content),
  ];
  texts.set(message, parts);
  return parts;
}

const sender = (speaker: Child = null) =>
  el(
    "header",
    { className: "line" },
    el("span", { className: "avatar", ariaHidden: "true" }, "AI"),
    el("span", { className: "label" }, "Vazuzevu AI"),
    speaker,
  );

/**
 * Rating redraws only this row, so the thread doesn't scroll.
 */
function actions(message: TutorMessage, regenerate: () => void) {
  const { id, content } = message;
  const row = el("footer", {});
  const rate = (value: "like" | "dislike") => {
    setFeedback(id, value);
    draw();
  };
  function draw() {
    // Read again on each drawing, so the thumbs show what setFeedback has stored.
    const rating = stored.tutorRatings.read()[id];
    const [isLiked, isDisliked] = [rating === "like", rating === "dislike"];
    fill(
      row,
      button("Copy", "copy", () => void copyText(content).catch(() => {})),
      button("Regenerate", "refresh-cw", regenerate),
      button("Good response", isLiked ? "thumbs-up-filled" : "thumbs-up", () => rate("like"), isLiked),
      button(
        "Poor response",
        isDisliked ? "thumbs-down-filled" : "thumbs-down",
        () => rate("dislike"),
        isDisliked,
      ),
    );
  }
  draw();
  return row;
}

/**
 * Without `isPressed` the button has no pressed state; false still sets one, which marks it as a
 * switch that is off.
 */
const button = (title: string, drawing: IconName, onclick: () => void, isPressed?: boolean) =>
  el(
    "button",
    {
      name: title,
      className: "icon-button",
      title,
      onclick,
      ...(isPressed !== undefined && { ariaPressed: String(isPressed) }),
    },
    icon(drawing),
  );

/**
 * The status role lets screen readers announce the wait, as the three dots have no text.
 */
const typing = () =>
  el(
    "div",
    { className: "reply", role: "status", ariaLabel: "Vazuzevu AI is writing" },
    sender(),
    el("p", { className: "typing" }, el("i"), el("i"), el("i")),
  );

/**
 * A chip only hands over its text; the page puts it into the field, where the student can still
 * edit it before sending.
 */
const suggestions = (onSuggest: (text: string) => void) =>
  el(
    "section",
    { className: "suggestions" },
    el("h2", { className: "label quiet" }, "Try asking..."),
    SUGGESTIONS.map(({ icon: drawing, text }) =>
      el("button", { className: "chip", onclick: () => onSuggest(text) }, icon(drawing), text),
    ),
  );
