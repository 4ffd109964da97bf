import { pictureFrom } from "../picture.ts";

/** Large enough to read a page of an exercise book, small enough to be sent and kept. */
export const questionPhoto = (file: File) => pictureFrom(file, { longestSide: 1280 });
