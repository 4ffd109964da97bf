import type { Locator } from "@playwright/test";

/** Types a date in the order of the field: day first, but before Chromium 123 in the order of the browser's language. */
export function typeDate(field: Locator, day: string, month: string, year: number) {
  const version = Number.parseInt(field.page().context().browser()?.version() ?? "", 10);
  return field.pressSequentially(version < 123 ? `${month}${day}${year}` : `${day}${month}${year}`);
}
