import { expect, test, vi } from "vitest";
import { keepFocusOnScreen } from "./screen-focus.ts";

test.each([
  ["its heading", "<h1>Home</h1><a href='/'>Plan</a>", "h1"],
  ["the field it begins with", "<h1>Sign in</h1><input>", "input"],
])("a screen that replaces the pressed button has the focus on %s", async (_case, next, focused) => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  document.body.innerHTML = "<main><h1>Start</h1><button>Next</button></main>";
  const end = keepFocusOnScreen();
  document.querySelector("button")?.focus();

  (document.querySelector("main") as HTMLElement).innerHTML = next;
  document.querySelector("input")?.focus();
  await vi.advanceTimersByTimeAsync(100);
  expect(document.activeElement).toBe(document.querySelector(focused));
  end();
  vi.useRealTimers();
});
