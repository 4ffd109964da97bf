import { el } from "../../../core/element.ts";

/** A form control with its label above. */
export const field = (label: string, control: HTMLElement) =>
  el("label", { className: "field" }, el("span", { className: "label" }, label), control);
