import { expect, test } from "vitest";
import { exactOutcomeOf, outcomeOf } from "./calculator.ts";

test.each([
  ["2+3*4", "14"],
  ["(2+3)×4", "20"],
  ["8÷2/2", "2"],
  ["10−4-3", "3"],
  ["-2*-3", "6"],
  ["--5", "5"],
  ["2*(-3)", "-6"],
  [".5 + 5.", "5.5"],
  ["0.1+0.2", "0.3"],
  ["10/3", "3.33333333333"],
  ["99999999999*99999999999", "9.9999999998e+21"],
])("%s gives %s", (expression, outcome) => {
  expect(outcomeOf(expression)).toBe(outcome);
});

test.each([
  "5/0",
  "1/(2-2)*0",
  "5/(1/0)",
  "2(3)",
  "(2)(3)",
  "2(3)+",
  "(2)(3)*",
  "3-",
  "+3",
  "1.2.3",
  ".",
  "(2+3",
  "2+3)",
  "()",
  "",
  "1e+21",
  "Er",
])("%s is not a valid expression", (expression) => {
  expect(outcomeOf(expression)).toBe("Err");
});

test.each([
  ["7*8", "56"],
  ["0.1+0.2", "0.30000000000000004"],
  ["5+-3", "2"],
  ["+5*+3-+-2", "17"],
  ["6÷+3−+-2×+4", "10"],
  ["5--3", "Err"],
  ["5−−3", "Err"],
  ["1/0", "Infinity"],
  ["0/0", "NaN"],
  ["0*-1", "0"],
  ["Infinity+1", "Err"],
  ["2*", "Err"],
  ["", "Err"],
])("to the last digit, %s gives %s", (expression, outcome) => {
  expect(exactOutcomeOf(expression)).toBe(outcome);
});
