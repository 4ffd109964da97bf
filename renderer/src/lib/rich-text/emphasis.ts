/**
 * Matches text between single asterisks. After a letter, number or bracket, or before a blank, an asterisk is a times
 * sign.
 */
export const EMPHASIS = /(?<![*\w)])\*(?!\s)([^*\n]+)\*/g;
