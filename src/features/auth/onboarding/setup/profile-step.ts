import { messageOf } from "#common/failure.ts";
import { studentPicture } from "~/lib/account/student.ts";
import { pictureFrom } from "~/lib/picture.ts";
import { el, fill, icon } from "../../../../core/element.ts";
import { field } from "../../../../shared/components/ui/field.ts";
import type { SetupChoice } from "./choice.ts";
import { nextButton, type StepNavigation, step } from "./step.ts";

const MIN_NAME_LENGTH = 2;
/** In pixels. A larger picture would take up storage that the student's work needs. */
const PORTRAIT = { longestSide: 256 };

export function profileStep(choice: SetupChoice, navigation: StepNavigation) {
  const next = nextButton();
  const message = el("p", { className: "outcome", role: "alert" });
  const known = studentPicture();
  const preview = el("span", { className: "avatar" }, known ? picture(known) : icon("user"));
  const nickname = el("input", {
    className: "input",
    value: choice.nickname,
    placeholder: "Enter your nickname",
    oninput: validateStep1,
  });

  function validateStep1() {
    choice.nickname = nickname.value.trim();
    next.disabled = choice.nickname.length < MIN_NAME_LENGTH;
  }
  async function previewProfileImage({ target }: Event) {
    const [file] = (target as HTMLInputElement).files ?? [];
    if (!file) return;
    message.textContent = "";
    try {
      choice.picture = await pictureFrom(file, PORTRAIT);
      fill(preview, picture(choice.picture));
    } catch (failure) {
      message.textContent = messageOf(failure);
    }
  }
  validateStep1();
  return step(
    "Personal Profile",
    "Let's set up your identity.",
    navigation,
    next,
    el(
      "label",
      { className: "portrait" },
      el("input", {
        type: "file",
        accept: "image/*",
        ariaLabel: "Choose a picture",
        onchange: previewProfileImage,
      }),
      preview,
      el("span", { className: "badge" }, icon("camera")),
    ),
    message,
    field("What's your vazuzevu name?", nickname),
  );
}

const picture = (src: string) => el("img", { src, alt: "Your picture" });
