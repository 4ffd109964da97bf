/** "1 question", "3 questions". A noun that takes more than an "s" brings its plural. */
export const counted = (count: number, noun: string, plural = `${noun}s`) =>
  `${count} ${count === 1 ? noun : plural}`;
