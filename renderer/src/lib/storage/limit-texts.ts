import { grouped } from "#common/dates-and-numbers.ts";
import { tell } from "../tell.ts";

/** A pasted book would fill the storage that test results need. */
const LONGEST_LINE = 300;
const LONGEST_TEXT = 20_000;

/** Limits the length of every field that has no limit of its own. Says so if the end of a pasted text is missing. */
export function limitTexts() {
  document.addEventListener("beforeinput", limitText);
  return () => document.removeEventListener("beforeinput", limitText);
}

/** Runs before the browser inserts the text, so the limit already holds for it. */
function limitText({ target: field, inputType, data }: InputEvent) {
  const isText = field instanceof HTMLTextAreaElement;
  if (!isText && !(field instanceof HTMLInputElement)) return;
  if (field.maxLength < 0) field.maxLength = isText ? LONGEST_TEXT : LONGEST_LINE;
  const { value, selectionStart, selectionEnd } = field;
  // A text that was stored before there was a limit can still be changed.
  if (field.maxLength < value.length) field.maxLength = value.length;
  const kept = value.length - ((selectionEnd ?? 0) - (selectionStart ?? 0));
  if (inputType.startsWith("insertFrom") && kept + (data?.length ?? 0) > field.maxLength)
    tell.warning(
      `The end of the pasted text is missing: only ${grouped(field.maxLength)} characters fit here.`,
    );
}
