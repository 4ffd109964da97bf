import { isTyping } from "./is-typing.ts";

/** How long the browser waits for the second half of a double click. */
const DOUBLE_CLICK_MS = 500;
/** A second Enter that follows sooner is the same press: nobody has read yet what the first one brought. */
const DOUBLE_KEY_MS = 300;
/** The hand moves a little between two clicks on the same spot. */
const SPOT_PX = 10;

/**
 * Many students double-click everything, hold Enter too long, or click again while a slow computer is busy. The second
 * press then meets whatever the first one has brought to that place, and is stopped. As long as the control that was
 * pressed is still there, unchanged, every press counts.
 *
 * A button that keeps its words while it goes from one thing to the next names what it acts on: `data-acts-on`.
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
    isStray = (isSecond || (cameAfter(press) && isOnSameSpot(press, before))) && meetsOther(press, before);
    if (isStray) stop(event);
  }
  listen("pointerdown", (event) => {
    if (!isStray) before = press;
    press = pressOf(event);
    // Beside all controls it closes a dialog at once, and the browser tells only a moment later which click it is.
    const isBeside = !press.met.matches(CONTROL);
    judge(event, isBeside && isOnSameSpot(press, before) && isSoonAfter(before, press, DOUBLE_CLICK_MS));
  });
  listen("mousedown", (event) => judge(event, event.detail > 1));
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
    const isSecond = event.repeat || cameAfter(press) || isSoonAfter(before, press, DOUBLE_KEY_MS);
    if (isPress && isSecond && meetsOther(press, before)) stop(event);
    // Any other key, such as Tab, shows that the student knows what has the focus now.
    else before = isPress && !event.ctrlKey && !event.metaKey ? press : undefined;
  });
}

type PressType = "pointerdown" | "mousedown" | "click" | "keydown";
/** Before everything else on the page. */
function listen<Type extends PressType>(type: Type, listener: (event: WindowEventMap[Type]) => void) {
  addEventListener(type, listener, true);
}

function stop(event: Event) {
  event.stopImmediatePropagation();
  event.preventDefault();
}

/** Gives the test whether what a press meets came to the page only after it was made. */
function watchArrivals() {
  const arrivals = new WeakMap<Node, number>();
  new MutationObserver((changes) => {
    const now = performance.now();
    for (const { addedNodes } of changes) for (const node of addedNodes) arrivals.set(node, now);
  }).observe(document, { childList: true, subtree: true });

  return ({ met, at }: Press) => {
    for (let node: Node | null = met; node; node = node.parentNode)
      if ((arrivals.get(node) ?? 0) > at) return true;
    return false;
  };
}

interface Press {
  /** A control or, beside all of them, text or empty paper. */
  met: Element;
  /** Whatever tells that a control is no longer what it was. */
  state: string;
  at: number;
  x: number;
  y: number;
}

const CONTROL = "a, button, input, select, textarea, summary, label, [role^=menuitem], [role=option]";
const IS_ON =
  ":checked, :has(:checked), [open] > summary, [aria-pressed=true], [aria-checked=true], [aria-expanded=true]";

function pressOf(event: MouseEvent | KeyboardEvent): Press {
  const target = event.target as Element;
  const control = target.closest<HTMLElement>(CONTROL);
  // The words in a field are the student's own.
  const state = control && !isTyping(event) ? stateOf(control) : "";
  const { clientX = 0, clientY = 0, timeStamp } = event as Partial<MouseEvent> & Event;
  return { met: control ?? target, state, at: timeStamp, x: clientX, y: clientY };
}

function stateOf(control: HTMLElement) {
  const { ariaLabel, title, textContent, dataset } = control;
  const isClosing = control.matches("[inert] *");
  return [ariaLabel, title, textContent, dataset.actsOn, control.matches(IS_ON), isClosing].join();
}

/** What was pressed on the page before this one is gone. */
const meetsOther = (press: Press, before?: Press) =>
  press.met !== before?.met || press.state !== before.state;

const isOnSameSpot = (press: Press, before?: Press) =>
  !before || Math.hypot(press.x - before.x, press.y - before.y) < SPOT_PX;

const isSoonAfter = (before: Press | undefined, press: Press, ms: number) =>
  before !== undefined && press.at < before.at + ms;
