import { speech as rows } from "#common/api/speech.ts";
import { answering } from "../answering.ts";
import type { Backend } from "../backend.ts";

/** How high each voice hums, in hertz. */
const VOICES: Record<string, number> = { ada: 220, bello: 130, chinwe: 260 };
const DEFAULT_VOICE = "ada";

/** Nobody speaks here: a text is hummed, a note for each of its first words. */
export const speech = ({ sessions }: Backend) =>
  answering(rows, {
    voices({ context }) {
      sessions.current(context);
      return { voices: Object.keys(VOICES), defaultVoice: DEFAULT_VOICE };
    },
    say({ body: { text, voice = DEFAULT_VOICE }, context }) {
      sessions.current(context);
      const words = text.split(/\s+/).slice(0, 12);
      return wave(words.flatMap((word) => note((VOICES[voice] ?? 220) * (1 + (word.length % 5) / 12))));
    },
  });

const RATE = 8000;
const NOTE_SECONDS = 0.2;

/** Swells and fades, so that it neither clicks nor beeps. */
const note = (hertz: number) =>
  Array.from({ length: RATE * NOTE_SECONDS }, (_, at) => {
    const loudness = Math.sin((Math.PI * at) / (RATE * NOTE_SECONDS)) ** 2;
    return Math.round(8000 * loudness * Math.sin((2 * Math.PI * hertz * at) / RATE));
  });

/** A WAVE file of one channel with 16 bits a sample. */
function wave(samples: number[]) {
  const head = Buffer.alloc(44);
  head.write("RIFF", 0);
  head.writeUInt32LE(36 + 2 * samples.length, 4);
  head.write("WAVEfmt ", 8);
  head.writeUInt32LE(16, 16);
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(RATE, 24);
  head.writeUInt32LE(2 * RATE, 28);
  head.writeUInt16LE(2, 32);
  head.writeUInt16LE(16, 34);
  head.write("data", 36);
  head.writeUInt32LE(2 * samples.length, 40);
  return new Blob([head, Int16Array.from(samples)], { type: "audio/wav" });
}
