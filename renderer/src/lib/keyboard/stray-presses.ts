import { isTyping } from "./is-typing.ts";

/** Longest time between the clicks of a double click. */
const DOUBLE_CLICK_MS = 500;
/** A second Enter within this time is ignored, because nobody can have read what the first one opened. */
const DOUBLE_KEY_MS = 300;
/** Longest distance between the clicks of a double click. */
const SPOT_PX = 10;

/**
 * Blocks accidental second presses. Many students double-click everything, hold Enter too long, or click again while a
 * slow computer is busy. The second press would then activate a control that appeared after the first one, so it only
 * counts on the same, unchanged control.
 *
 * If a button keeps its label while it moves on to another item, `data-acts-on` must identify the item, on the button or
 * on an element around it. Any other element that can be pressed needs it, too.
 */
export function ignoreStrayPresses() {
  const cameAfter = watchArrivals();
  ignoreStrayClicks(cameAfter);
  ignoreStrayKeys(cameAfter);
}

function ignoreStrayClicks(cameAfter: (press: Press) => boolean) {
  let press: Press | undefined;
  let before: Press | undefined;
  let isStray = false;

  function judge(event: MouseEvent, isSecond: boolean) {
    if (!press) return;
    const isTooEarly = cameAfter(press) && isOnSameSpot(press, before);
    isStray = (isSecond || isTooEarly) && meetsOther(press, before);
    if (isStray) stop(event);
  }
  listen("pointerdown", (event) => {
    if (!isStray) before = press;
    press = pressOf(event);
    // A press outside a dialog or menu closes it at this event, but browsers count clicks only from `mousedown` on.
    const isSecond = isOnSameSpot(press, before) && isSoonAfter(before, press, DOUBLE_CLICK_MS);
    judge(event, isSecond && !press.control);
  });
  listen("mousedown", (event) => {
    // The browser counts on for as long as the clicks keep coming, so a later one may be intentional.
    const isSoon = press !== undefined && isSoonAfter(before, press, DOUBLE_CLICK_MS);
    judge(event, event.detail === 2 || (event.detail > 2 && isSoon));
  });
  listen("click", (event) => {
    // The browser doesn't count clicks that come from a key or a screen reader.
    if (isStray && event.detail > 0) stop(event);
  });
}

function ignoreStrayKeys(cameAfter: (press: Press) => boolean) {
  let before: Press | undefined;

  listen("keydown", (event) => {
    const press = pressOf(event);
    const isPress = event.key === "Enter" || event.key === " ";
    const isSecond = event.repeat || isSoonAfter(before, press, DOUBLE_KEY_MS);
    if (isPress && (isSecond || cameAfter(press)) && meetsOther(press, before)) stop(event);
    // After any other key, such as Tab, the next Enter is intentional.
    else before = isPress && !event.ctrlKey && !event.metaKey ? press : undefined;
  });
}

type PressType = "pointerdown" | "mousedown" | "click" | "keydown";
/** Listens on the window in the capture phase, which comes before all other listeners. */
function listen<Type extends PressType>(type: Type, listener: (event: WindowEventMap[Type]) => void) {
  addEventListener(type, listener, true);
}

function stop(event: Event) {
  event.stopImmediatePropagation();
  event.preventDefault();
}

/** Returns a function that returns true if the target of a press was added to the page after the press. */
function watchArrivals() {
  const arrivals = new WeakMap<Node, number>();
  new MutationObserver((changes) => {
    const now = performance.now();
    for (const { addedNodes } of changes) for (const node of addedNodes) arrivals.set(node, now);
  }).observe(document, { childList: true, subtree: true });

  return ({ target, at }: Press) => {
    for (let node: Node | null = target; node; node = node.parentNode)
      if ((arrivals.get(node) ?? 0) > at) return true;
    return false;
  };
}

interface Press {
  target: Element;
  /** Null if the press was outside all controls. */
  control: Element | null;
  /** Item, label and state of the control, to detect that it has changed. */
  state: string;
  at: number;
  x: number;
  y: number;
}

const CONTROL =
  "a, button, input, select, textarea, summary, label, [role^=menuitem], [role=option], [data-acts-on]";
const IS_ON =
  ":checked, :has(:checked), [open] > summary, [aria-pressed=true], [aria-checked=true], [aria-expanded=true]";

function pressOf(event: MouseEvent | KeyboardEvent): Press {
  // Scripts can send keys to the window itself.
  const target = event.target instanceof Element ? event.target : document.body;
  const control = target.closest<HTMLElement>(CONTROL);
  const item = target.closest<HTMLElement>("[data-acts-on]")?.dataset.actsOn;
  // Typing changes a text field, so only its item counts.
  const state = [item, control && !isTyping(event) && stateOf(control)].join();
  const { clientX = 0, clientY = 0, timeStamp } = event as Partial<MouseEvent> & Event;
  return { target, control, state, at: timeStamp, x: clientX, y: clientY };
}

function stateOf(control: HTMLElement) {
  const { ariaLabel, title, textContent } = control;
  const isClosing = control.matches("[inert] *");
  return [ariaLabel, title, textContent, control.matches(IS_ON), isClosing].join();
}

/** True for the first press on the page, and for one on another control than before or on a changed one. */
const meetsOther = (press: Press, before?: Press) =>
  press.control !== before?.control || press.state !== before.state;

const isOnSameSpot = (press: Press, before?: Press) =>
  !before || Math.hypot(press.x - before.x, press.y - before.y) < SPOT_PX;

const isSoonAfter = (before: Press | undefined, press: Press, ms: number) =>
  before !== undefined && press.at < before.at + ms;
