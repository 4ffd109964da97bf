/*
 * Keeps the chosen files in a list of its own, because the browser's picker only knows the latest
 * choice. Adding and removing both go through one function that replaces the list and redraws it,
 * and the caller asks for the current files when it needs them.
 */
import { el, fill, icon } from "../../../../core/element.ts";

/** Lets the student attach files to a ticket and remove them again. */
export function attachedFiles() {
  let files: File[] = [];
  const list = el("ul");
  const picker = el("input", {
    type: "file",
    multiple: true,
    accept: "image/*,.pdf,.txt,.log",
    hidden: true,
    ariaLabel: "Attach screenshot or file",
    onchange() {
      change([...files, ...(picker.files ?? [])]);
      // Otherwise choosing the same file again would cause no change event.
      picker.value = "";
    },
  });

  function change(changed: File[]) {
    files = changed;
    fill(
      list,
      files.map((file) =>
        el(
          "li",
          { className: "line" },
          el("span", {}, file.name),
          el(
            "button",
            {
              type: "button",
              className: "icon-button",
              title: "Remove",
              ariaLabel: `Remove ${file.name}`,
              // Compares the file objects and not their names, so of two files with the same name
              // only this one goes.
              onclick: () => change(files.filter((other) => other !== file)),
            },
            icon("x"),
          ),
        ),
      ),
    );
  }
  const button = el(
    "button",
    { type: "button", className: "action compact", onclick: () => picker.click() },
    icon("paperclip"),
    "Attach screenshot or file",
  );
  // A function, because the array is replaced on each change and a copy handed out now would stay
  // empty.
  return { element: el("div", {}, button, picker, list), files: () => files };
}
