import { cleanHtml } from "~/lib/rich-text/clean-html.ts";
import { svg } from "../../../../../core/element.ts";
import { ICON_NAMES } from "../../../../../core/icon-names.ts";

/* For lesson components that are plain scripts. They get these functions from the global `LC`. */

interface Properties {
  class?: string;
  className?: string;
  text?: string;
  /** Markup, which is sanitized. */
  html?: string;
  style?: string | Partial<CSSStyleDeclaration>;
  /** Event handlers by event name. */
  on?: Record<string, EventListener>;
  /** All other properties are attributes. */
  [attribute: string]: unknown;
}

type Child = Node | null | undefined | false;

export function kitElement(tag: string, properties?: Properties | null, children: Child | Child[] = []) {
  const { class: classes, className = classes, text, html, style, on, ...attributes } = properties ?? {};
  const element = document.createElement(tag);
  if (className != null) element.className = className;
  if (text != null) element.textContent = text;
  if (html != null) element.innerHTML = cleanHtml(String(html));
  if (typeof style === "string") element.style.cssText = style;
  else Object.assign(element.style, style);
  for (const [event, handler] of Object.entries(on ?? {})) element.addEventListener(event, handler);
  for (const [name, value] of Object.entries(attributes))
    if (value != null) element.setAttribute(name, String(value));
  element.append(...[children].flat().filter((child) => child instanceof Node));
  return element;
}

const OTHER_NAMES: Record<string, string> = { "x-circle": "circle-x" };

/** An unknown name returns an empty icon. */
export function kitIcon(name: string, size?: number, color = "currentColor") {
  const side = size || 18;
  const drawing = ICON_NAMES.find((known) => known === (OTHER_NAMES[name] ?? name));
  const element = svg("svg", { viewBox: "0 0 24 24", width: side, height: side, "aria-hidden": "true" });
  if (drawing) element.setAttribute("class", `icon i-${drawing}`);
  Object.assign(element.style, { width: `${side}px`, height: `${side}px`, color });
  return element;
}
