import { dataUrlOf } from "../data-url.ts";
import { pictureFrom } from "../picture.ts";

/** Larger pictures are scaled down, to save data; text in them stays readable. */
const LARGE_PICTURE = 1_000_000;
const READABLE = { longestSide: 1600 };

/** Converts a file for sending. Rejects if it can't be read. */
export async function attachmentOf(file: File) {
  const smaller = file.size > LARGE_PICTURE ? await pictureFrom(file, READABLE).catch(() => null) : null;
  if (!smaller) return { filename: file.name, data: await dataUrlOf(file), mimeType: file.type };
  const filename = file.name.replace(/\.\w+$|$/, ".jpg");
  return { filename, data: smaller, mimeType: "image/jpeg" };
}
