/** "1 question", "3 questions": for nouns that take an "s". */
export const counted = (count: number, noun: string) => `${count} ${noun}${count === 1 ? "" : "s"}`;
