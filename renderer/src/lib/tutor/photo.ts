import { pictureFrom } from "../picture.ts";

/** Scales a photo: large enough to read a page of an exercise book, small enough to send and store. */
export const questionPhoto = (file: File) => pictureFrom(file, { longestSide: 1280 });

/** Returns a copy of a stored photo that is large enough to recognise it in the conversation. */
export function smallCopy(photo: string) {
  const bytes = Uint8Array.from(atob(photo.split(",")[1] ?? ""), (byte) => byte.charCodeAt(0));
  return pictureFrom(new File([bytes], "photo", { type: "image/jpeg" }), { longestSide: 480 });
}
