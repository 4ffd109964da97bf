/** Returns "1 question" or "3 questions". Pass the plural if it isn't formed with "s". */
export const counted = (count: number, noun: string, plural = `${noun}s`) =>
  `${count} ${count === 1 ? noun : plural}`;
