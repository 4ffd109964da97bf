import { cleanHtml } from "../rich-text/clean-html.ts";
import { mdToHtml } from "../rich-text/markdown.ts";

/** An entry in a note's table of contents. */
export interface NoteHeading {
  /** Id of the heading's element. */
  id: string;
  text: string;
  level: 1 | 2 | 3;
}

const LONGEST_ID = 48;

/** Converts a note to sanitized HTML with its table of contents. The title is removed, as it is shown separately. */
export function prepareNote(title: string, content: string) {
  const { body } = new DOMParser().parseFromString(mdToHtml(content, cleanHtml), "text/html");
  const first = body.querySelector(":scope > h1:first-child");
  if (first && normal(title) !== "" && normal(first.textContent) === normal(title)) first.remove();

  const headings: NoteHeading[] = [];
  for (const element of body.querySelectorAll("h1, h2, h3")) {
    const text = element.textContent.trim();
    if (text === "") continue;
    element.id = freeId(text, headings);
    headings.push({ id: element.id, text, level: Number(element.tagName[1]) as NoteHeading["level"] });
  }
  return { html: body.innerHTML, headings };
}

const normal = (text: string) => text.replace(/\s+/g, " ").trim().toLowerCase();

function freeId(text: string, headings: NoteHeading[]) {
  const wanted =
    text
      .toLowerCase()
      .replace(/[^a-z0-9]+/g, "-")
      .replace(/^-|-$/g, "")
      .slice(0, LONGEST_ID) || "section";
  const isTaken = (id: string) => headings.some((heading) => heading.id === id);
  let id = wanted;
  for (let number = 2; isTaken(id); number += 1) id = `${wanted}-${number}`;
  return id;
}
