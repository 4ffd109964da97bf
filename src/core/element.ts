import type { IconName } from "./icon-names.ts";

export type Child = Node | string | number | false | null | undefined | Child[];

/** An element's properties, except those that would parse markup. */
type Properties<Tag extends keyof HTMLElementTagNameMap> = Partial<
  Omit<HTMLElementTagNameMap[Tag], "innerHTML" | "outerHTML" | "style" | "dataset">
> & {
  /** Also takes custom properties: `{ "--subject": "#10b981", width: "38%" }` */
  style?: Record<string, string>;
  dataset?: Record<string, string>;
};

/**
 * Creates an element with these properties and children. Strings become text nodes, so markup in them is harmless.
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

/** Creates an SVG element: `svg("circle", { cx: 70, cy: 70, r: 64 })`. */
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

/** An icon in the colour of the surrounding text, hidden from screen readers. */
export const icon = (name: IconName, className = "") =>
  el("i", { className: `icon i-${name} ${className}`.trim(), ariaHidden: "true" });

/** Replaces an element's children. If the focused control has a name, focuses the new control of that name. */
export function fill(element: Element, ...children: Child[]) {
  const focused = document.activeElement;
  const name = element.contains(focused) && focused?.getAttribute("name");
  element.replaceChildren(...nodesOf(children));
  if (!name) return;
  const named = element.querySelectorAll<HTMLElement>("[name]");
  [...named].find((control) => control.getAttribute("name") === name)?.focus();
}

/** Adds the page's content to the document, after the sidebar if there is one. */
export const show = (...children: Child[]) => document.body.append(...nodesOf(children));

const nodesOf = (children: Child[]): (Node | string)[] =>
  children.flatMap((child) => {
    if (Array.isArray(child)) return nodesOf(child);
    if (child === false || child === null || child === undefined) return [];
    return [child instanceof Node ? child : String(child)];
  });
