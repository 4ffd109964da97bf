/**
 * How dates are written: the day first, as in Nigeria. Most laptops there are set to American English, in which
 * 3 February and 2 March would look alike.
 */
export const LOCALE = "en-GB";
