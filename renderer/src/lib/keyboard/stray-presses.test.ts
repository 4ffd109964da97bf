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
  ["both clicks of a double click count if the button stays", stays, { detail: 2 }, 2],
  ["the second click doesn't press a button that replaced the first one", isReplaced, { detail: 2 }, 1],
  ["the second click doesn't press the button under its new label", isRenamed, { detail: 2 }, 1],
  ["the second click doesn't undo a toggle", isSwitchedOn, { detail: 2 }, 1],
  ["the second click doesn't press a button that now acts on the next item", isForNextCard, { detail: 2 }, 1],
  ["the second click doesn't close a dialog that the first one opened", isCovered, { detail: 2 }, 1],
  ["a separate click counts on a new button", isReplaced, { detail: 1 }, 2],
  ["a click made before the new button appeared is ignored", isReplaced, { detail: 1, at: 0 }, 1],
  ["a screen reader's click always counts", isReplaced, { detail: 0 }, 2],
])("%s", async (_rule, change, second, expected) => {
  click({ detail: 1, at: FIRST_AT });
  change();
  await observersHaveRun();
  click({ at: SOON, ...second });
  expect(acts).toBe(expected);
});

test("steady clicks on changing buttons aren't all taken for one long double click", async () => {
  for (const [at, detail] of [1, 2, 3, 4, 5].entries()) {
    control().dataset.actsOn = `step ${at}`;
    click({ detail, at: FIRST_AT + 400 * at });
  }
  expect(acts).toBe(3);
});

test.each([
  ["holding Enter repeats on an unchanged button", stays, [{ at: LATER, repeat: true }], 2],
  ["holding Enter doesn't press another button", isReplaced, [{ at: LATER, repeat: true }], 1],
  ["pressing Enter twice doesn't press another button", isReplaced, [{ at: SOON }], 1],
  ["a later Enter presses another button", isReplaced, [{ at: LATER }], 2],
  ["Enter counts at once after the focus was moved", isReplaced, [{ key: "Tab", at: SOON }, { at: SOON }], 3],
])("%s", async (_rule, change, more, expected) => {
  key({ at: FIRST_AT });
  change();
  await observersHaveRun();
  for (const press of more) key(press);
  expect(acts).toBe(expected);
});

test.each([
  ["in a text field", "<textarea></textarea>", () => control().replaceChildren(" ")],
  ["on a page that moves the focus by itself", "<section></section>", isCovered],
])("two quick presses of Space both count %s", (_where, page, change) => {
  document.body.innerHTML = page;
  key({ key: " ", at: FIRST_AT });
  change();
  key({ key: " ", at: SOON });
  expect(acts).toBe(2);
});

test("a double click on a board moves it on by one step", () => {
  document.body.innerHTML = `<section data-acts-on="1"></section>`;
  click({ at: FIRST_AT });
  control().dataset.actsOn = "2";
  click({ detail: 2, at: SOON });
  expect(acts).toBe(1);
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
