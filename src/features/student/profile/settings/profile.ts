/*
 * Builds the profile section, where the student edits the name and picture kept on this computer.
 * Storage is the source of what is shown: after each successful save the fields and the avatar are
 * filled from it again. The name waits for the save button, while a picture is stored as soon as
 * it is chosen.
 */
import { messageOf } from "#common/failure.ts";
import { keepProfileName, loadProfileFields, saveProfilePicture } from "~/lib/account/profile-fields.ts";
import { pictureFrom } from "~/lib/picture.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { field } from "../../../../shared/components/ui/field.ts";
import { say } from "../../../../shared/components/ui/message-box.ts";

/**
 * 5,242,880 bytes. A file of exactly this size is accepted, and one byte more is refused.
 */
const MAX_FILE_BYTES = 5 * 1024 * 1024;
/** In pixels. A larger picture would take up storage that the student's work needs. */
const PORTRAIT = { longestSide: 256 };
/**
 * How long, in milliseconds, the button says "Saved!".
 */
const SAVED_MS = 2000;

const firstName = el("input", { className: "input", placeholder: "First name", autocomplete: "given-name" });
const lastName = el("input", { className: "input", placeholder: "Last name", autocomplete: "family-name" });
/**
 * Only displayed: saving passes on the two names and not this field.
 */
const email = el("input", { className: "input", placeholder: "—", readOnly: true });
const avatar = el("span", { className: "avatar" });
const save = el("button", { className: "action primary" }, "Save Changes");

export const profile = el(
  "section",
  {},
  el("h2", { className: "title" }, "Public Profile"),
  el(
    "label",
    { className: "line picture" },
    el("input", {
      type: "file",
      accept: "image/*",
      ariaLabel: "Profile Picture",
      onchange: handleProfilePicChange,
    }),
    avatar,
    el(
      "span",
      {},
      el("b", { className: "strong" }, "Profile Picture"),
      el("span", { className: "note" }, "PNG, JPG up to 5MB. Click avatar to change."),
    ),
  ),
  el(
    "form",
    { className: "fields", onsubmit: saveProfileData },
    el("div", { className: "names" }, field("First Name", firstName), field("Last Name", lastName)),
    field("Email Address", email),
    save,
  ),
);
// Has to come after the inputs and the avatar are created, because it writes to them.
loadProfileData();

function loadProfileData() {
  const shown = loadProfileFields();
  firstName.value = shown.firstName;
  lastName.value = shown.lastName;
  email.value = shown.email;
  // The avatar shows the picture, or the letter if there is none. The "Change" label is added each
  // time because fill replaces the contents.
  fill(
    avatar,
    shown.picture ? el("img", { src: shown.picture, alt: "" }) : shown.letter,
    el("b", {}, "Change"),
  );
}

function saveProfileData(submission: SubmitEvent) {
  submission.preventDefault();
  try {
    keepProfileName(firstName.value, lastName.value);
  } catch {
    // Returning here keeps the typed names in the fields and never shows "Saved!".
    return void say("Could not save. Please try again.");
  }
  loadProfileData();
  fill(save, icon("check"), "Saved!");
  save.classList.add("saved");
  setTimeout(() => {
    fill(save, "Save Changes");
    save.classList.remove("saved");
  }, SAVED_MS);
}

async function handleProfilePicChange({ target }: Event) {
  const picker = target as HTMLInputElement;
  // The file is taken out before the picker is cleared, since clearing empties its list. Closing
  // the file dialog can leave no file at all.
  const [file] = picker.files ?? [];
  // Otherwise choosing the same file again would cause no change event.
  picker.value = "";
  if (!file) return;
  if (file.size > MAX_FILE_BYTES) return void say("Image must be under 5MB.");
  try {
    // The picture is scaled before it is stored: 4000 × 3000 becomes 256 × 192. If reading or
    // storing fails, the old picture stays in view and the reason is shown.
    saveProfilePicture(await pictureFrom(file, PORTRAIT));
    loadProfileData();
  } catch (failure) {
    void say(messageOf(failure));
  }
}
