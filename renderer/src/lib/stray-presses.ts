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
  const wasMadeBefore = watchArrivals();
  let clicked: Press | undefined;
  let keyed: Press | undefined;
  let isStray = false;

  listen("pointerdown", (event) => {
    const press = pressOf(event);
    const isSecond = clicked && press.at < clicked.at + DOUBLE_CLICK_MS && isOnSameSpot(press, clicked);
    // Beside a layer it would close it, and only from `mousedown` on does the browser say which click of a row it is.
    if (isSecond && !press.met.matches(CONTROL) && meetsOther(press, clicked))
      event.stopImmediatePropagation();
  });
  listen("mousedown", (event) => {
    const press = pressOf(event);
    const isSecond = event.detail > 1 || (wasMadeBefore(press) && isOnSameSpot(press, clicked));
    isStray = isSecond && meetsOther(press, clicked);
    if (isStray) stop(event);
    else clicked = press;
  });
  listen("click", (event) => {
    // The browser doesn't count clicks that come from a key or a screen reader.
    if (isStray && event.detail > 0) stop(event);
  });
  listen("keydown", (event) => {
    const press = pressOf(event);
    const isSecond = event.repeat || wasMadeBefore(press) || (keyed && press.at < keyed.at + DOUBLE_KEY_MS);
    // Any other key, such as Tab, shows that the student knows what has the focus now.
    if (!/^(Enter| )$/.test(event.key) || event.ctrlKey || event.metaKey) keyed = undefined;
    else if (isSecond && meetsOther(press, keyed)) stop(event);
    else keyed = press;
  });
}

type PressType = "pointerdown" | "mousedown" | "click" | "keydown";
function listen<Type extends PressType>(type: Type, listener: (event: WindowEventMap[Type]) => void) {
  addEventListener(type, listener, true);
}

/** Tells whether a press was made before what it meets had come to the page. */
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
  return [
    ariaLabel,
    title,
    textContent,
    dataset.actsOn,
    control.matches(IS_ON),
    control.matches("[inert] *"),
  ].join();
}
const IS_ON =
  ":checked, :has(:checked), [open] > summary, [aria-pressed=true], [aria-checked=true], [aria-expanded=true]";

/** What was pressed on the page before this one is gone. */
const meetsOther = (now: Press, before?: Press) => now.met !== before?.met || now.state !== before.state;

const isOnSameSpot = (now: Press, before?: Press) =>
  !before || Math.hypot(now.x - before.x, now.y - before.y) < SPOT_PX;

function stop(event: Event) {
  event.stopImmediatePropagation();
  event.preventDefault();
}
