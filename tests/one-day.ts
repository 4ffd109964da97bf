/*
 * Every test of a page happens on the same Monday, from noon on: one that holds only on some days, or only before
 * midnight, can't come about by accident. Tests of other days say which (`vi.setSystemTime`).
 */
const aheadMs = Date.parse("2026-10-05T12:00:00+01:00") - Date.now();
const realNow = Date.now;
const now = () => realNow() + aheadMs;

Date.now = now;
globalThis.Date = new Proxy(Date, {
  construct: (date, given, caller) => Reflect.construct(date, given.length > 0 ? given : [now()], caller),
  apply: (date) => new date(now()).toString(),
});
