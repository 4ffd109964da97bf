const MINUTES = { m: 1, h: 60, d: 1440 };

/** Converts a relative time such as "-3h" to minutes. */
export const minutesOf = (time: string) =>
  Number.parseInt(time, 10) * MINUTES[time.at(-1) as keyof typeof MINUTES];
