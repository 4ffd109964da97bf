import { expect, test } from "vitest";
import { formatPhoneForDisplay, normalisePhone } from "./phone-number.ts";

const HOME = "+2348031234567";
const LONDON = "+442079461234";

test.each([
  ["0803 123 4567", HOME],
  ["803 123 4567", HOME],
  ["234 803 123 4567", HOME],
  [" +234 803 123 4567", HOME],
  ["00 234 803 123 4567", HOME],
  ["(0803) 123-4567", HOME],
  ["+44 20 7946 1234", LONDON],
  ["0044 20 7946 1234", LONDON],
  ["0603 123 4567", null],
  ["+234 0803 123 456", null],
  ["0803 123 456", null],
  ["12345", null],
  ["+0 123 456 789", null],
  ["  ", null],
])("%s is the number %s", (typed, number) => {
  expect(normalisePhone(typed)).toBe(number);
});

test("a Nigerian number is shown as students write it, any other one with its country code", () => {
  expect([HOME, LONDON].map(formatPhoneForDisplay)).toEqual(["0803 123 4567", LONDON]);
});
