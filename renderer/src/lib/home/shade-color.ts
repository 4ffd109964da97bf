/** Lightens a colour such as "#1e3a8a" by a percentage, or darkens it if the percentage is negative. */
export const shadeColor = (colour: string, percent: number) =>
  colour.toLowerCase().replace(/[0-9a-f]{2}/g, (channel) =>
    Math.min(255, Math.max(0, Number.parseInt(channel, 16) + Math.round(percent * 2.55)))
      .toString(16)
      .padStart(2, "0"),
  );
