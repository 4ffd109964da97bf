export const SAMPLE_RATE = 24_000;

/** One stroke of a soft mallet on a wooden bar. */
export interface Strike {
  /** Hertz. */
  pitch: number;
  /** Seconds from the beginning. */
  at: number;
  /** Seconds until the note has gone. */
  ring: number;
  /** 1 is as loud as a file can be. */
  level: number;
}

/** The overtones of a bar; the high ones die first, which makes the stroke soft. */
const PARTIALS = [
  { ratio: 1, share: 0.78, fade: 1 },
  { ratio: 2, share: 0.12, fade: 1.8 },
  { ratio: 3.93, share: 0.1, fade: 5 },
];

/** A shorter attack would be audible as a click. */
const ATTACK_SECONDS = 0.004;

export function synthesise(strikes: Strike[]) {
  const seconds = Math.max(...strikes.map(({ at, ring }) => at + ring));
  return Int16Array.from({ length: Math.ceil(seconds * SAMPLE_RATE) }, (_, sample) => {
    const sum = strikes.reduce((total, strike) => total + heard(strike, sample / SAMPLE_RATE - strike.at), 0);
    // Limits the sum of simultaneous notes smoothly, as hard clipping would distort them.
    return Math.round(Math.tanh(sum) * 30_000);
  });
}

function heard({ pitch, ring, level }: Strike, time: number) {
  if (time < 0 || time >= ring) return 0;
  const attack = Math.min(1, time / ATTACK_SECONDS);
  const release = 1 - time / ring;
  const tone = PARTIALS.reduce(
    (sum, { ratio, share, fade }) =>
      sum + share * Math.exp((-5 * fade * time) / ring) * Math.sin(2 * Math.PI * pitch * ratio * time),
    0,
  );
  return level * attack * release * tone;
}
