import { beforeEach, expect, test } from "vitest";
import { ignoreStrayPresses } from "./stray-presses.ts";

ignoreStrayPresses();

let acts = 0;
const act = () => {
  acts += 1;
};
document.addEventListener("click", act);
document.addEventListener("keydown", act);
// A dialog closes as soon as the pointer goes down beside it.
document.addEventListener("pointerdown", ({ target }) => (target as Element).matches("div") && act());

/** Long after the page has come. */
const FIRST_AT = 1e6;
const SOON = FIRST_AT + 200;
const LATER = FIRST_AT + 600;

beforeEach(() => {
  document.body.innerHTML = "<button>Show answer</button>";
  key({ key: "Tab" });
  acts = 0;
});

const control = () => document.body.firstElementChild as HTMLElement;
const stays = () => {};
const isReplaced = () => control().replaceWith(document.createElement("button"));
const isRenamed = () => control().replaceChildren("Continue");
const isSwitchedOn = () => control().setAttribute("aria-pressed", "true");
const isForNextCard = () => control().setAttribute("data-acts-on", "card 2");
const isCovered = () => control().replaceWith(document.createElement("div"));

test.each([
  ["counts both halves of a double click where the button stays", stays, { detail: 2 }, 2],
  ["keeps the second half from the button that has come instead", isReplaced, { detail: 2 }, 1],
  ["from the same button under another name", isRenamed, { detail: 2 }, 1],
  ["from a switch that it would turn back", isSwitchedOn, { detail: 2 }, 1],
  ["from a button that is for the next thing now", isForNextCard, { detail: 2 }, 1],
  ["and from closing a dialog that has opened", isCovered, { detail: 2 }, 1],
  ["takes a click for meant that the browser counts anew", isReplaced, { detail: 1 }, 2],
  ["unless it was made before the new button had come", isReplaced, { detail: 1, at: 0 }, 1],
  ["never stops a screen reader", isReplaced, { detail: 0 }, 2],
])("the mouse: %s", async (_rule, change, second, expected) => {
  click({ detail: 1, at: FIRST_AT });
  change();
  await observersHaveRun();
  click({ at: SOON, ...second });
  expect(acts).toBe(expected);
});

test.each([
  ["goes on while it is held and the button stays", stays, [{ at: LATER, repeat: true }], 2],
  ["presses no other button while it is held", isReplaced, [{ at: LATER, repeat: true }], 1],
  ["nor when it is pressed twice", isReplaced, [{ at: SOON }], 1],
  ["counts again once there was time to read", isReplaced, [{ at: LATER }], 2],
  ["or after the focus was moved", isReplaced, [{ key: "Tab", at: SOON }, { at: SOON }], 3],
])("Enter: %s", async (_rule, change, more, expected) => {
  key({ at: FIRST_AT });
  change();
  await observersHaveRun();
  for (const press of more) key(press);
  expect(acts).toBe(expected);
});

test.each([
  ["in a field, whose text grows", "<textarea></textarea>", () => control().replaceChildren(" ")],
  ["on a page that moves the focus on by itself", "<section></section>", isCovered],
])("Space: counts each time %s", (_where, page, change) => {
  document.body.innerHTML = page;
  key({ key: " ", at: FIRST_AT });
  change();
  key({ key: " ", at: SOON });
  expect(acts).toBe(2);
});

const observersHaveRun = () => Promise.resolve();

function click({ detail = 1, at = 0 }) {
  // A screen reader presses without a pointer.
  for (const type of detail ? ["pointerdown", "mousedown", "click"] : ["click"])
    send(new MouseEvent(type, { ...INIT, detail }), at);
}
const key = ({ key = "Enter", at = 0, repeat = false }) =>
  send(new KeyboardEvent("keydown", { ...INIT, key, repeat }), at);

const INIT = { bubbles: true, cancelable: true };
function send(event: Event, at: number) {
  Object.defineProperty(event, "timeStamp", { value: at });
  control().dispatchEvent(event);
}
