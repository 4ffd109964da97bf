import { pictureFrom } from "../picture.ts";

/** Scales a photo: large enough to read a page of an exercise book, small enough to send and store. */
export const questionPhoto = (file: File) => pictureFrom(file, { longestSide: 1280 });
