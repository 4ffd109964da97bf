import { type ChangeEvent, useEffect } from "react";
import { messageOf } from "#common/failure.ts";
import { Action } from "~/components/action.tsx";
import { Avatar, AvatarFallback, AvatarImage } from "~/components/avatar.tsx";
import { loadProfileFields, saveProfilePicture } from "~/lib/account/profile-fields.ts";
import { fetchPicture, uploadAvatar } from "~/lib/account/profile-picture.ts";
import { apiErrorText } from "~/lib/api/error-text.ts";
import { pictureFrom } from "~/lib/picture.ts";
import { stored } from "~/lib/storage/stored.ts";
import { useStored } from "~/lib/storage/use-stored.ts";
import { tell } from "~/lib/tell.ts";
import { SettingsSection } from "./settings-section.tsx";

const MAX_FILE_BYTES = 20 * 1024 * 1024;
const PORTRAIT = { square: 256 };

export function PictureSection() {
  // Also holds the name, whose first letter is shown if there is no picture.
  useStored(stored.user);
  useStored(stored.pictureRemoved);
  const { picture, letter } = loadProfileFields();
  useEffect(() => void fetchPicture(), []);

  async function choose({ target }: ChangeEvent<HTMLInputElement>) {
    const [file] = target.files ?? [];
    // Clears the input, so that choosing the same file again triggers another change event.
    target.value = "";
    if (!file) return;
    if (file.size > MAX_FILE_BYTES) return tell.error("That picture is very large. Choose one under 20 MB.");
    try {
      const portrait = await pictureFrom(file, PORTRAIT);
      saveProfilePicture(portrait);
      void upload(portrait);
    } catch (failure) {
      tell.error(messageOf(failure));
    }
  }
  return (
    <SettingsSection title="Picture" description="Shown in the sidebar and on your profile.">
      <div className="flex items-center gap-5">
        <label className="picture-choice">
          <input
            type="file"
            accept="image/*"
            aria-label="Change picture"
            className="sr-only"
            onChange={choose}
          />
          <Avatar className="size-24 text-4xl">
            <AvatarImage src={picture} />
            <AvatarFallback>{letter}</AvatarFallback>
          </Avatar>
          <span>Change</span>
        </label>
        <div className="grid justify-items-start gap-1">
          <p>Click the picture to change it</p>
          {picture && (
            <Action kind="quiet" compact className="-ml-3.5" onClick={() => saveProfilePicture("")}>
              Remove picture
            </Action>
          )}
        </div>
      </div>
    </SettingsSection>
  );
}

async function upload(picture: string) {
  try {
    await uploadAvatar(picture);
    tell.success("Picture saved to your account.");
  } catch (failure) {
    tell.warning(apiErrorText(failure, "Saved on this computer only. We could not upload it right now."));
  }
}
