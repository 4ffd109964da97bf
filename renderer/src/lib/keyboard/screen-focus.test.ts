import { expect, test, vi } from "vitest";
import { keepFocusOnScreen } from "./screen-focus.ts";

test.each([
  ["its heading", "<h1>Home</h1><a href='/'>Plan</a>", "h1"],
  ["the field it begins with", "<h1>Sign in</h1><input>", "input"],
])("if a new screen replaces the pressed button, the focus moves to %s", async (_case, next, focused) => {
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
