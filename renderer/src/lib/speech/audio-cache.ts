/** Enough for all beats of a long explainer, so that playing it again costs no data. */
const MAX_KEPT = 60;

/** Blob URLs by key, oldest first. */
const kept = new Map<string, string>();

export const audioOf = (key: string) => kept.get(key);

/** Returns a URL that plays the sound. */
export function keepAudio(key: string, sound: Blob) {
  // Another caller has loaded the same text meanwhile and may be playing it.
  const known = kept.get(key);
  if (known) return known;
  const [oldest] = kept.keys();
  if (kept.size >= MAX_KEPT && oldest !== undefined) forget(oldest);
  const address = URL.createObjectURL(sound);
  kept.set(key, address);
  return address;
}

export const clearAudioCache = () => [...kept.keys()].forEach(forget);

function forget(key: string) {
  URL.revokeObjectURL(kept.get(key) ?? "");
  kept.delete(key);
}
