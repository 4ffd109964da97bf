/** As many as a long explainer has beats, so that hearing it again costs no data. */
const MOST_KEPT = 60;

/** Addresses of sounds that lie in this page's memory, oldest first. */
const kept = new Map<string, string>();

export const audioOf = (key: string) => kept.get(key);

/** Answers the address that the sound can be played from. */
export function keepAudio(key: string, sound: Blob) {
  // Somebody else has asked for the same words meanwhile, and may be listening.
  const known = kept.get(key);
  if (known) return known;
  const [oldest] = kept.keys();
  if (kept.size >= MOST_KEPT && oldest !== undefined) forget(oldest);
  const address = URL.createObjectURL(sound);
  kept.set(key, address);
  return address;
}

export const clearAudioCache = () => [...kept.keys()].forEach(forget);

function forget(key: string) {
  URL.revokeObjectURL(kept.get(key) ?? "");
  kept.delete(key);
}
