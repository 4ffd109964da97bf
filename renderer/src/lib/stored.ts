import { plainText } from "./storage.ts";

/** Every key that the pages keep in local storage, by area. Types come from the areas themselves. */
export const stored = {
  // frame
  theme: plainText("vazuzevu_theme"),

  // account

  // subjects

  // tests

  // learning

  // home and plan

  // community
};
