import type { IconName } from "./icon-names.ts";

export type Child = Node | string | number | false | null | undefined | Child[];

/** What a page may set of an element; markup isn't among it. */
type Properties<Tag extends keyof HTMLElementTagNameMap> = Partial<
  Omit<HTMLElementTagNameMap[Tag], "innerHTML" | "outerHTML" | "style" | "dataset">
> & {
  /** Custom properties too: `{ "--subject": "#10b981", width: "38%" }` */
  style?: Record<string, string>;
  dataset?: Record<string, string>;
};

/**
 * An element with these properties and children; texts become text nodes, whatever is written in them.
 *   el("button", { className: "action", onclick: send }, "Send")
 */
export function el<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  { style = {}, dataset = {}, ...properties }: Properties<Tag> = {},
  ...children: Child[]
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  Object.assign(element, properties);
  Object.assign(element.dataset, dataset);
  for (const [name, value] of Object.entries(style)) element.style.setProperty(name, value);
  element.append(...nodesOf(children));
  return element;
}

/** The same for drawings: `svg("circle", { cx: 70, cy: 70, r: 64 })`. */
export function svg<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: Record<string, string | number> = {},
  ...children: Child[]
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS("http://www.w3.org/2000/svg", tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value));
  element.append(...nodesOf(children));
  return element;
}

/** Drawn in the colour of the text around it, and passed over by screen readers. */
export const icon = (name: IconName, className = "") =>
  el("i", { className: `icon i-${name} ${className}`.trim(), ariaHidden: "true" });

/** Puts these in the place of what the element held. A control that had the focus hands it to its successor by name. */
export function fill(element: Element, ...children: Child[]) {
  const focused = document.activeElement;
  const name = element.contains(focused) && focused?.getAttribute("name");
  element.replaceChildren(...nodesOf(children));
  if (!name) return;
  const named = element.querySelectorAll<HTMLElement>("[name]");
  [...named].find((control) => control.getAttribute("name") === name)?.focus();
}

/** Shows the page, below the rail if it has one. */
export const show = (...children: Child[]) => document.body.append(...nodesOf(children));

const nodesOf = (children: Child[]): (Node | string)[] =>
  children.flatMap((child) => {
    if (Array.isArray(child)) return nodesOf(child);
    if (child === false || child === null || child === undefined) return [];
    return [child instanceof Node ? child : String(child)];
  });
