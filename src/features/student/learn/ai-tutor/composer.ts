/*
 * Builds the form for writing a question, with a photo picked or dropped. The text lives in the
 * textarea, the photo in a variable and the pending state in the desk; `refresh` works out from
 * all three whether Send is enabled. The page must therefore call it when the desk changes.
 */
import { messageOf } from "#common/failure.ts";
import { questionPhoto } from "~/lib/tutor/photo.ts";
import type { TutorDesk } from "~/lib/tutor/tutor-desk.ts";
import { el, icon } from "../../../../core/element.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";

const ASK_ANYTHING = "Ask anything... (or drop an image)";

/** The field for the student's message, with a button to attach a photo. */
export function composer(desk: TutorDesk) {
  let photo: string | undefined;

  const picture = el("img", { alt: "" });
  const strip = el(
    "div",
    { className: "line attached", hidden: true },
    picture,
    el("span", { className: "grow label" }, "Image attached"),
    el(
      "button",
      { type: "button", className: "icon-button", title: "Remove image", onclick: detach },
      icon("x"),
    ),
  );
  const picker = el("input", {
    type: "file",
    accept: "image/*",
    hidden: true,
    ariaLabel: "Attach image",
    onchange() {
      // The file is taken out before the reset below empties the list.
      void attach(picker.files?.[0]);
      // Otherwise choosing the same file again would cause no change event.
      picker.value = "";
    },
  });
  const field = el("textarea", {
    rows: 1,
    placeholder: ASK_ANYTHING,
    ariaLabel: "Ask anything",
    oninput: refresh,
    onkeydown(press) {
      // In an input method for composed characters, Enter only confirms the character.
      if (press.key !== "Enter" || press.shiftKey || press.isComposing) return;
      // Otherwise Enter would also add a line break; with Shift it still does.
      press.preventDefault();
      send();
    },
  });
  const sendButton = el("button", { className: "action primary", title: "Send" }, icon("send-horizontal"));
  const element = el(
    "form",
    {
      className: "composer",
      // Send submits the form. Without preventDefault the browser would load a page.
      onsubmit(submission: SubmitEvent) {
        submission.preventDefault();
        send();
      },
      ondragover(drag: DragEvent) {
        // An element accepts drops only if it cancels this event.
        drag.preventDefault();
        element.classList.add("dropping");
      },
      ondragleave: () => element.classList.remove("dropping"),
      ondrop(drop: DragEvent) {
        // Keeps the browser from opening the dropped file.
        drop.preventDefault();
        element.classList.remove("dropping");
        void attach(drop.dataTransfer?.files[0]);
      },
    },
    strip,
    el(
      "div",
      { className: "line" },
      el(
        "button",
        { type: "button", className: "icon-button", title: "Attach image", onclick: () => picker.click() },
        icon("image"),
      ),
      picker,
      field,
      sendButton,
    ),
  );
  refresh();

  /** Replaces the text in the field without sending it. */
  function write(text: string) {
    field.value = text;
    refresh();
    field.focus();
  }

  function refresh() {
    // Spaces alone don't count as text, but a photo can be sent without any.
    sendButton.disabled = desk.getState().isPending || (field.value.trim() === "" && !photo);
  }

  function send() {
    // If the desk refuses the message, the text and the photo stay for another try.
    if (!desk.sendMessage(field.value, photo)) return;
    detach();
    write("");
  }

  async function attach(file: File | undefined) {
    // A missing file stops here too: the chain gives undefined, and its negation is true.
    if (!file?.type.startsWith("image/")) return;
    try {
      // The earlier photo is replaced only once the new one is ready, so a failure leaves it
      // attached.
      hold(await questionPhoto(file));
    } catch (failure) {
      await say(messageOf(failure));
    }
  }

  function detach() {
    hold(undefined);
  }

  // The one place that changes the photo, so that strip, preview, placeholder and button stay in
  // step.
  function hold(chosen: string | undefined) {
    photo = chosen;
    strip.hidden = !chosen;
    picture.src = chosen ?? "";
    field.placeholder = chosen ? "Ask about this image..." : ASK_ANYTHING;
    refresh();
  }
  return { element, write, refresh, detach, focus: () => field.focus() };
}
