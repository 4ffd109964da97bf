import { el } from "../../../core/element.ts";

/** A control below its name. */
export const field = (label: string, control: HTMLElement) =>
  el("label", { className: "field" }, el("span", { className: "label" }, label), control);
