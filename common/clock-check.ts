/** The build's time in epoch milliseconds. It is missing where code runs without a build, as in unit tests. */
declare const BUILT_AT: number | undefined;

/**
 * True if the computer's date is certainly wrong: it is before this version was built. Without a clock battery, a laptop
 * starts in the year of its manufacture.
 */
export const isClockBehind = (now = Date.now()) => typeof BUILT_AT === "number" && now < BUILT_AT;
