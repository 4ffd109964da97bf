/** Splits a question's image field and returns the entries that can be shown: addresses and stored pictures. */
export const diagramsIn = (value?: string | null) =>
  (value ?? "")
    .split("|")
    .map((entry) => entry.trim())
    .filter((entry) => isAddress(entry) || STORED.test(entry));

const STORED = /(^|\/)[0-9a-f]{64}\.(png|jpe?g|gif|webp|svg)$/i;

export const isAddress = (entry: string) => /^(data:|https?:\/\/)/.test(entry);

/** Zooms in steps of 0.25, between 1 and 4. */
export const zoomBy = (zoom: number, step: number) =>
  Math.min(4, Math.max(1, Math.round((zoom + step) * 4) / 4));
