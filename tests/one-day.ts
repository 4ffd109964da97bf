/*
 * Sets the clock to the same Monday at noon for all tests of pages, so that none passes or fails only on some days. Tests
 * of other days set their own time with `vi.setSystemTime`.
 */
const aheadMs = Date.parse("2026-10-05T12:00:00+01:00") - Date.now();
const realNow = Date.now;
const now = () => realNow() + aheadMs;

Date.now = now;
globalThis.Date = new Proxy(Date, {
  construct: (date, given, caller) => Reflect.construct(date, given.length > 0 ? given : [now()], caller),
  apply: (date) => new date(now()).toString(),
});
